#pragma once

#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace state {

struct Profile;

struct DayBegin {
  std::int64_t day = 0, moveDistance = 0, blockArea = 0;
};

// What the player has walked and painted since the day began: nothing until the totals are known. The device
// keeps where they stood then.
class Today {
 public:
  Today(const SessionContext& session, const Profile& profile) : session_(session), profile_(profile) {}

  void Begin();   // as soon as both totals are known, with what an earlier run has kept
  void Update();  // turns to the next day when it is there
  // The server knows better: a walk may count that was walked on another day.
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
