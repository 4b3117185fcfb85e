#pragma once

#include "server/town/ground.h"

namespace town {

// A circle of water under one name, so many kilometres of the map wide to each side. Larger seas are several;
// one without a name bears none.
struct Sea {
  const char *ja, *en;
  Place middle;
  double reach;
};

// The sea that a place on the water belongs to: where circles overlap, that in whose middle it lies most.
const Sea& SeaAt(Vec water);

}  // namespace town
