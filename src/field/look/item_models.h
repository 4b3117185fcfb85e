#pragma once

#include "field/look/solids.h"

namespace field {

// What lies in the player's bag, by the number of the item's picture. A costume is the figure that wears it.
std::vector<Solid> ItemModel(int pictureId);

}  // namespace field
