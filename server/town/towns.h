#pragma once

#include <span>

#include "server/town/ground.h"
#include "server/town/text.h"

namespace town {

struct LargeTown {
  const char *ja, *en;
  Place place;
};
// The largest first, as the map names them.
std::span<const LargeTown> LargeTowns();
// Each large town is a type of places of its own: this one is the largest, and so on.
inline constexpr int kLargestTown = 8;

}  // namespace town
