#include "state/game/session/circle.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/running_efficacy.h"

namespace state {

float Circle::radius() const {
  return m_RankRadius == 0 ? 0 : (m_RankRadius + static_cast<float>(m_Value)) * m_Coefficient * RankFactor();
}

float Circle::GetRadiusByUnixTime(std::int64_t unixTime, const Efficacies* efficacies) const {
  if (m_RankRadius == 0) return 0;
  float factor = RankFactor(), radius = m_RankRadius;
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

void Circle::ClearEfficacies() {
  m_Value = 0;
  m_Coefficient = 1;
  m_Efficacies.clear();
}

void Circle::AddEfficacy(const network::records::FieldEfficacy& efficacy,
                         const masterdata::FieldEfficacyData& row) {
  m_Value += row.efficacyValue;
  m_Coefficient *= 1 + row.efficacyCoefficient;
  m_Efficacies.push_back(efficacy);
}

float Circle::RankFactor() const {
  return m_HasConvenientFunctions ? 1 + static_cast<float>(m_Session.constants.circleRadiusExtra) : 1;
}

}  // namespace state
