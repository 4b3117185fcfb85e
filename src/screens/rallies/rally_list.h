#pragma once

#include <functional>

#include "screens/destinations/rallies.h"
#include "screens/rallies/work/stamp_rally_work.h"

namespace masterdata {
class Database;
}

namespace screens {

// Returns the other one of two sort orders.
template <class Sort>
Sort Next(Sort sort) {
  return static_cast<Sort>(1 - static_cast<int>(sort));
}

// Loads all rallies with the player's progress.
void FetchRallies(const masterdata::Database& tables,
                  std::function<void(const std::vector<StampRallyRef>& rallies)> then);

std::vector<StampRallyRef> ListRallies(const std::vector<StampRallyRef>& all, StampRallyCategory category,
                                       StampRallySort sort);
// Sorts spots by distance, or leaves them in the server's order, which has the best ones first.
std::vector<StampRallyWork::SpotRef> SortSpots(std::vector<StampRallyWork::SpotRef> spots,
                                               StampRallySpotSort sort,
                                               const field::SpotWork::Player& player);

}  // namespace screens
