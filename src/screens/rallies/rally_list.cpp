#include "screens/rallies/rally_list.h"

#include <algorithm>

namespace screens {

namespace {

bool Belongs(const StampRallyWork& rally, StampRallyCategory category) {
  return category == StampRallyCategory::All ||
         (category == StampRallyCategory::InProgress ? rally.inProgress() : rally.isComplete());
}

}  // namespace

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

void SortSpots(std::vector<StampRallyWork::SpotRef>& spots, StampRallySpotSort sort,
               const field::SpotWork::Player& player) {
  std::ranges::sort(spots, {}, [&](const auto& spot) {
    const double distance = sort == StampRallySpotSort::Distance ? spot->GetDistance(player).value_or(0) : 0;
    return std::pair(distance, spot->uniqId);
  });
}

}  // namespace screens
