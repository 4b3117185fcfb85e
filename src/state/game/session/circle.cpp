#include "state/game/session/circle.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/running_efficacy.h"

namespace state {

// The clock here may be a little behind the server's: what it tells of has begun.
float Circle::radius() const {
  std::int64_t now = Now();
  for (const auto& efficacy : m_Efficacies) now = std::max<std::int64_t>(now, efficacy.applied);
  return GetRadiusByUnixTime(now);
}

float Circle::GetRadiusByUnixTime(std::int64_t unixTime, const Efficacies* efficacies) const {
  if (m_RankRadius == 0) return 0;
  float factor = m_HasConvenientFunctions ? 1 + static_cast<float>(m_Session.constants.circleRadiusExtra) : 1;
  float radius = m_RankRadius;
  for (const auto& efficacy : efficacies != nullptr ? *efficacies : m_Efficacies) {
    if (unixTime < efficacy.applied || unixTime >= EndOf(efficacy)) continue;
    if (const auto row = RowOf(m_Session.tables, efficacy)) {
      factor *= 1 + row->efficacyCoefficient;
      radius += static_cast<float>(row->efficacyValue);
    }
  }
  return factor * radius;
}

void Circle::SetRank(float radius, bool hasConvenientFunctions) {
  m_RankRadius = radius;
  m_HasConvenientFunctions = hasConvenientFunctions;
}

}  // namespace state
