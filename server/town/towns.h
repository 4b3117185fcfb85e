#pragma once

#include <span>
#include <string>
#include <vector>

#include "server/town/ground.h"
#include "server/town/text.h"

namespace town {

struct LargeTown {
  const char *ja, *en;
  Place place;
};
// Returns the large towns, the largest first, with their names on the map.
std::span<const LargeTown> LargeTowns();

// The types of towns as places on the map. Each large town has its own type, beginning with the largest; all
// others share one.
inline constexpr int kLargestTown = 8, kSmallTown = 100;

struct NamedTown {
  std::string id;
  int type;
  Text name;
  Place place;
};
// Returns all towns of the country, the large ones first.
const std::vector<NamedTown>& NamedTowns();

}  // namespace town
