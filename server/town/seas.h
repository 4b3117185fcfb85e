#pragma once

#include "server/town/ground.h"

namespace town {

// A circle on the sea in which the map shows the name. `reach` is its radius in kilometres. Large seas
// consist of several circles. In a circle with an empty name, the map shows none.
struct Sea {
  const char *ja, *en;
  Place middle;
  double reach;
};

// Returns the sea at a place on the water. Where circles overlap, the place belongs to the one whose centre
// is nearest, relative to its size.
const Sea& SeaAt(Vec water);

}  // namespace town
