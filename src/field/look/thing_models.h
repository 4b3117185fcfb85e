#pragma once

#include "field/look/solids.h"

namespace field {

// Returns the small model of a thing on the map (spot, place, note, box or monster), by its number in the
// master tables and on the server. Models face south, and differ in shape. An unknown number gives the model
// of the nearest kind.
std::span<const Solid> ThingModel(int modelId);
std::vector<int> ThingModels();  // the numbers of all models

}  // namespace field
