#include "state/game/session/walking_points.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

std::int64_t WalkingPoints::current() const {
  if (points_ >= max_) return std::max<std::int64_t>(0, points_);
  const GameConstants& rules = session_.constants;
  const std::int64_t steps = std::max<std::int64_t>(0, Now() - updated_) / rules.walkingPointsRecoverInterval;
  return std::clamp<std::int64_t>(points_ + steps * rules.walkingPointsRecoverAmount, 0, max_);
}

std::int64_t WalkingPoints::maxAt() const {
  if (points_ >= max_) return updated_;
  const std::int64_t amount = session_.constants.walkingPointsRecoverAmount;
  const std::int64_t steps = (max_ - points_ + amount - 1) / amount;
  return updated_ + steps * session_.constants.walkingPointsRecoverInterval;
}

std::int64_t WalkingPoints::GetMaxRemainTime(std::int64_t now) const {
  if (points_ >= max_) return 0;  // the points are full, even if the clock was set back
  return std::max<std::int64_t>(0, maxAt() - (now == 0 ? Now() : now));
}

void WalkingPoints::Reflect(const std::optional<network::records::Qmp>& points) {
  if (!points) return;
  order_.Check(session_.outdated, &Outdated::player);
  points_ = points->qmp;
  if (points->updated != 0) updated_ = points->updated;
}

void WalkingPoints::ReflectCurrent(std::int64_t points) {
  order_.Check(session_.outdated, &Outdated::player);
  points_ = points;
  const std::int64_t passed = std::max<std::int64_t>(0, Now() - updated_);
  updated_ += passed - passed % session_.constants.walkingPointsRecoverInterval;
}

}  // namespace state
