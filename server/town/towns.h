#pragma once

#include <span>

#include "server/town/ground.h"
#include "server/town/text.h"

namespace town {

// The larger, the earlier they are named on the map from afar. Types of places, as the tiles tell them.
enum class TownSize { Metropolis = 8, City = 9, Town = 10 };

struct LargeTown {
  const char *ja, *en;
  Place place;
  TownSize size;
};
std::span<const LargeTown> LargeTowns();

}  // namespace town
