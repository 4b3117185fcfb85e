#pragma once

#include <functional>

#include "screens/destinations/rallies.h"
#include "screens/rallies/work/stamp_rally_work.h"

namespace masterdata {
class Database;
}

namespace screens {

// The other one of two orders.
template <class Sort>
Sort Next(Sort sort) {
  return static_cast<Sort>(1 - static_cast<int>(sort));
}

// All of them, with what the player has done so far.
void FetchRallies(const masterdata::Database& tables,
                  std::function<void(const std::vector<StampRallyRef>& rallies)> then);

std::vector<StampRallyRef> ListRallies(const std::vector<StampRallyRef>& all, StampRallyCategory category,
                                       StampRallySort sort);
// As the server tells them, the best first, or from the nearest on.
std::vector<StampRallyWork::SpotRef> SortSpots(std::vector<StampRallyWork::SpotRef> spots,
                                               StampRallySpotSort sort,
                                               const field::SpotWork::Player& player);

}  // namespace screens
