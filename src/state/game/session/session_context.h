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

// What is fetched anew when the home screen opens.
struct Outdated {
  bool walkStone = false, player = false, badgeCount = false;
  bool soon = false;  // not only then: the game may show what no longer holds

  static Outdated All() { return {.walkStone = true, .player = true, .badgeCount = true}; }

  bool hasParts() const { return walkStone || player || badgeCount; }
  void AddParts(const Outdated& other) {
    walkStone |= other.walkStone;
    player |= other.player;
    badgeCount |= other.badgeCount;
  }
};

// What the parts of a session have in common.
struct SessionContext {
  const masterdata::Database& tables;
  save::PlayerSave& save;
  bool isEnabled = false;  // between sessions nobody listens to replies
  GameConstants constants = GameConstants::Load(tables);
  Outdated outdated = Outdated::All();

  // How the parts read what a reply tells of the player. What is missing or can't be read stays as it was,
  // and the player is fetched anew.
  bool IsThere(bool part, const char* name);
  bool ReadCount(const char* name, const std::string& text, std::int64_t& count);
};

// Replies may overtake each other, and the last to arrive isn't always the last that was written. A reply
// sets the clock to the moment when it was written: when that is earlier than for the one before, its part is
// fetched anew, soon.
class ReplyOrder {
 public:
  void Check(Outdated& outdated, bool Outdated::* part);

 private:
  std::int64_t last_ = 0;  // in the server's milliseconds
};

}  // namespace state
