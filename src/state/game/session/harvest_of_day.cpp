#include "state/game/session/harvest_of_day.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/harvest.h"
#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

void HarvestOfDay::Reflect(const std::optional<network::records::Harvest>& harvest) {
  if (!harvest) return;
  const bool isFirst = !m_Updated;
  if (!isFirst && harvest->updated < *m_Updated) return;  // a later reply has overtaken it
  if (isFirst || DayOf(harvest->updated) != DayOf(*m_Updated)) {
    const auto row = m_Session.tables.GetHarvestEarning(harvest->updated);
    m_Updated = harvest->updated;
    m_EarnedMax = row ? row->maxStones : 0;
    m_Earned = isFirst ? harvest->earned : 0;
  }
  if (harvest->earned <= m_Earned) return;
  const bool isNews = std::min<std::int64_t>(m_EarnedMax, harvest->earned) > m_Earned;
  m_Earned = harvest->earned;
  if (isNews) onEarned.Raise(m_Earned, m_EarnedMax);
}

}  // namespace state
