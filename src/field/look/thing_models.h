#pragma once

#include "field/look/solids.h"

namespace field {

// The small models of all that stands on the map by itself, by the numbers that the master tables and the
// server give them: spots, places, notes, boxes, monsters. They look to the south, and are told apart by
// their shape. A number that nobody knows gives the model of the nearest kind.
std::span<const Solid> ThingModel(int modelId);
std::vector<int> ThingModels();  // the numbers of all there are

}  // namespace field
