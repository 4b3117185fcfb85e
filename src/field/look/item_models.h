#pragma once

#include "field/look/solids.h"

namespace field {

// Returns the model of an item in the player's bag, by the number of its picture. The model of a costume is a
// figure that wears it.
std::vector<Solid> ItemModel(int pictureId);

}  // namespace field
