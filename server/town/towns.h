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
// The largest first, as the map names them.
std::span<const LargeTown> LargeTowns();

// The types of towns as places on the map. Each large one has its own: this one is the largest, and so on.
inline constexpr int kLargestTown = 8, kSmallTown = 100;

struct NamedTown {
  std::string id;
  int type;
  Text name;
  Place place;
};
// The large towns, and then all others of the country: each once.
const std::vector<NamedTown>& NamedTowns();

}  // namespace town
