#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>

#include "state/game/session/session_context.h"

namespace network::records {
struct Qmp;
}

namespace state {

// Walking points, which pay for painting from a distance. They recover over time, up to the maximum of the
// rank; points from walking and rewards may exceed it. Times are seconds of the server's clock.
class WalkingPoints {
 public:
  explicit WalkingPoints(SessionContext& session) : session_(session) {}

  std::int64_t current() const;
  std::int64_t max() const { return max_; }
  std::int64_t maxAt() const;                                 // when the points reach the maximum
  std::int64_t GetMaxRemainTime(std::int64_t now = 0) const;  // in seconds; `now` 0: the current time

  void SetMax(std::int64_t max) { max_ = max; }
  // Applies the points of a reply. If the reply has no time, the old time stays valid.
  void Reflect(const std::optional<network::records::Qmp>& points);
  // Applies a reply with only the current number. The points continue to recover at the same moments as
  // before.
  void ReflectCurrent(std::int64_t points);

 private:
  SessionContext& session_;
  ReplyOrder order_;
  std::int64_t max_ = 0;
  std::int64_t points_ = 0, updated_ = 0;  // number of points as last sent by the server, and its time
};

}  // namespace state
