#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "state/game/session/game_constants.h"

namespace masterdata {
class Database;
}
namespace save {
struct PlayerSave;
}

namespace state {

// The parts of the state that are requested again when the home screen opens.
struct Outdated {
  bool walkStone = false, player = false, badgeCount = false;
  bool soon = false;  // request them soon, because the game may show outdated values

  static Outdated All() { return {.walkStone = true, .player = true, .badgeCount = true}; }

  bool hasParts() const { return walkStone || player || badgeCount; }
  void AddParts(const Outdated& other) {
    walkStone |= other.walkStone;
    player |= other.player;
    badgeCount |= other.badgeCount;
  }
};

// Data that all parts of a session share.
struct SessionContext {
  const masterdata::Database& tables;
  save::PlayerSave& save;
  bool isEnabled = false;  // false between sessions: replies are ignored
  GameConstants constants = GameConstants::Load(tables);
  Outdated outdated = Outdated::All();

  // Check and read a value about the player in a reply. If it is missing or can't be read, the old value
  // stays, and the player is requested again.
  bool IsThere(bool part, const char* name);
  bool ReadCount(const char* name, const std::string& text, std::int64_t& count);
};

// Detects replies that have overtaken each other. Each reply sets the clock to the time when it was written.
// If that is earlier than for the previous reply, the affected part is soon requested again.
class ReplyOrder {
 public:
  void Check(Outdated& outdated, bool Outdated::* part);

 private:
  std::int64_t last_ = 0;  // server time of the previous reply, in milliseconds
};

}  // namespace state
