#include "state/game/session/walking_points.h"

#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

std::int64_t WalkingPoints::current() const {
  if (m_Points >= m_Max) return std::max<std::int64_t>(0, m_Points);
  const GameConstants& rules = m_Session.constants;
  const std::int64_t steps =
      std::max<std::int64_t>(0, Now() - m_Updated) / rules.walkingPointsRecoverInterval;
  return std::clamp<std::int64_t>(m_Points + steps * rules.walkingPointsRecoverAmount, 0, m_Max);
}

std::int64_t WalkingPoints::maxAt() const {
  if (m_Points >= m_Max) return m_Updated;
  const std::int64_t amount = m_Session.constants.walkingPointsRecoverAmount;
  const std::int64_t steps = (m_Max - m_Points + amount - 1) / amount;
  return m_Updated + steps * m_Session.constants.walkingPointsRecoverInterval;
}

std::int64_t WalkingPoints::GetMaxRemainTime(std::int64_t now) const {
  if (m_Points >= m_Max) return 0;  // also when a clock was set back
  return std::max<std::int64_t>(0, maxAt() - (now == 0 ? Now() : now));
}

void WalkingPoints::Reflect(const std::optional<network::records::Qmp>& points) {
  if (!points) return;
  m_Order.Check(m_Session.updateRequest, &UpdateRequest::player);
  m_Points = points->qmp;
  if (points->updated != 0) m_Updated = points->updated;
}

void WalkingPoints::ReflectCurrent(std::int64_t points) {
  m_Order.Check(m_Session.updateRequest, &UpdateRequest::player);
  m_Points = points;
  const std::int64_t passed = std::max<std::int64_t>(0, Now() - m_Updated);
  m_Updated += passed - passed % m_Session.constants.walkingPointsRecoverInterval;
}

}  // namespace state
