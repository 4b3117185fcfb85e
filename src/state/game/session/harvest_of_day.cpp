#include "state/game/session/harvest_of_day.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/harvest.h"
#include "network/request/shared_records.h"
#include "state/game/reading/reading.h"

namespace state {

bool HarvestOfDay::isOver() const {
  return updated_ && DayOf(*updated_) == DayOf(Now()) && earned_ >= earnedMax_;
}

void HarvestOfDay::Reflect(const std::optional<network::records::Harvest>& harvest) {
  if (!harvest) return;
  const bool isFirst = !updated_;
  if (!isFirst && harvest->updated < *updated_) return;  // a later reply has overtaken this one
  if (isFirst || DayOf(harvest->updated) != DayOf(*updated_)) {
    const auto row = session_.tables.GetHarvestEarning(harvest->updated);
    updated_ = harvest->updated;
    earnedMax_ = row ? row->maxStones : 0;
    earned_ = isFirst ? harvest->earned : 0;
  }
  if (harvest->earned <= earned_) return;
  const bool isNews = std::min<std::int64_t>(earnedMax_, harvest->earned) > earned_;
  earned_ = harvest->earned;
  if (isNews) onEarned.Raise(earned_, earnedMax_);
}

}  // namespace state
