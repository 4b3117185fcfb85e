#include "state/game/work_utilities.h"

#include <algorithm>

#include "state/game/efficacies/efficacy_work.h"
#include "state/game/reading/reading.h"

namespace state {

using masterdata::Database;

masterdata::RowRef<masterdata::PlayerRank> WorkUtilities::RankRow(std::int64_t rankExp) {
  const Database* database = Database::instance();
  if (database == nullptr) return nullptr;
  const auto row = database->CalculatePlayerRank(rankExp);
  return row ? row : database->playerRankDictionary().First([](const auto&) { return true; });
}

WorkUtilities::RankGauge WorkUtilities::CalculateRank(std::int64_t rankExp) {
  const auto row = RankRow(rankExp);
  if (!row) return {};
  const auto next = Database::instance()->GetPlayerRank(row->rank + 1);
  if (!next || next->rankExp <= row->rankExp) return {.rank = row->rank};
  return {row->rank, std::max<std::int64_t>(0, rankExp - row->rankExp), next->rankExp - row->rankExp};
}

std::int32_t WorkUtilities::GetExpansionItemValue(std::int32_t itemId) {
  const auto item = FindRow(&Database::GetItemData, "item", itemId);
  const auto group =
      item ? FindRow(&Database::GetEfficacyGroup, "efficacy group", item->efficacyGroupId) : nullptr;
  if (!group) return 0;
  for (const EfficacySlot& slot : SlotsOf(*group)) {
    if (DefineOf(slot.classId, slot.dataId))
      return Database::instance()->GetFieldEfficacyData(slot.dataId)->efficacyValue;
  }
  return 0;
}

}  // namespace state
