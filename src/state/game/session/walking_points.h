#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace network::records {
struct Qmp;
}

namespace state {

// Walking points, which pay for paints from afar. They grow by themselves up to the maximum of the rank; what
// walking and rewards bring may go beyond it. Times are seconds of the server's clock.
class WalkingPoints {
 public:
  explicit WalkingPoints(SessionContext& session) : session_(session) {}

  std::int64_t current() const;  // now
  std::int64_t max() const { return max_; }
  std::int64_t maxAt() const;                                 // when they reach it
  std::int64_t GetMaxRemainTime(std::int64_t now = 0) const;  // seconds; from now on when it is 0

  void SetMax(std::int64_t max) { max_ = max; }
  // Some replies tell no time: then the old one holds.
  void Reflect(const std::optional<network::records::Qmp>& points);
  // A reply that tells only how many they are now. They go on growing at the moments of before.
  void ReflectCurrent(std::int64_t points);

 private:
  SessionContext& session_;
  ReplyOrder order_;
  std::int64_t max_ = 0;
  std::int64_t points_ = 0, updated_ = 0;  // as the server last said, and when they were so many
};

}  // namespace state
