#pragma once

#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace state {

struct Profile;

struct DayBegin {
  std::int64_t day = 0, moveDistance = 0, blockArea = 0;
};

// How far the player has walked and how much was painted since the day began; 0 until the totals are known.
// The totals at the start of the day are saved on the device.
class Today {
 public:
  Today(const SessionContext& session, const Profile& profile) : session_(session), profile_(profile) {}

  void Begin();   // call this when both totals are known; continues the day of an earlier run
  void Update();  // starts a new day when the date changes
  // Sets today's distance as counted by the server, which may assign a walk to another day.
  void SetMoveDistance(std::int64_t metres);

  std::int64_t moveDistance() const;  // metres
  std::int64_t blockArea() const;     // square metres

 private:
  void Keep();

  const SessionContext& session_;
  const Profile& profile_;
  std::optional<DayBegin> begin_;
};

}  // namespace state
