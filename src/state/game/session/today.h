#pragma once

#include <cstdint>

#include "state/game/session/session_context.h"

namespace state {

struct Profile;

struct DayBegin {
  std::int64_t day = 0, moveDistance = 0, blockArea = 0;
};

// What the player has walked and painted since the day began. The device keeps where the counts stood then.
class Today {
 public:
  Today(const SessionContext& session, const Profile& profile) : m_Session(session), m_Profile(profile) {}

  void Begin();   // with what an earlier run has kept
  void Update();  // turns to the next day when it is there

  std::int64_t moveDistance() const;  // metres
  std::int64_t blockArea() const;     // square metres

 private:
  const SessionContext& m_Session;
  const Profile& m_Profile;
  DayBegin m_Begin;
};

}  // namespace state
