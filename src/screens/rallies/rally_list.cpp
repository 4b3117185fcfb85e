#include "screens/rallies/rally_list.h"

#include <algorithm>

#include "masterdata/store/database.h"
#include "masterdata/tables/achievements.h"
#include "network/services/spots.h"

namespace screens {

namespace {

bool Belongs(const StampRallyWork& rally, StampRallyCategory category) {
  return category == StampRallyCategory::All ||
         (category == StampRallyCategory::InProgress ? rally.inProgress() : rally.isComplete());
}

}  // namespace

void FetchRallies(const masterdata::Database& tables,
                  std::function<void(const std::vector<StampRallyRef>&)> then) {
  std::make_shared<network::services::MyStampRallies>()->Get(
      true, {}, [&rows = tables.stampRalliesDictionary(), then = std::move(then)](const auto& records) {
        std::vector<StampRallyRef> rallies;
        for (const auto& record : records)
          rallies.push_back(std::make_shared<StampRallyWork>(record, rows.Find(record.id)));
        then(rallies);
      });
}

std::vector<StampRallyRef> ListRallies(const std::vector<StampRallyRef>& all, StampRallyCategory category,
                                       StampRallySort sort) {
  std::vector<StampRallyRef> list;
  std::ranges::copy_if(all, std::back_inserter(list),
                       [&](const auto& rally) { return Belongs(*rally, category); });
  const auto key = [column = static_cast<std::size_t>(sort)](const StampRallyRef& rally) {
    return std::pair(rally->sortNum.at(column), rally->id);
  };
  std::ranges::sort(list, {}, key);
  return list;
}

std::vector<StampRallyWork::SpotRef> SortSpots(std::vector<StampRallyWork::SpotRef> spots,
                                               StampRallySpotSort sort,
                                               const field::SpotWork::Player& player) {
  if (sort == StampRallySpotSort::Distance) {
    std::ranges::stable_sort(spots, {},
                             [&](const auto& spot) { return spot->GetDistance(player).value_or(0); });
  }
  return spots;
}

}  // namespace screens
