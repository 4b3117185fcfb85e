#pragma once

#include "server/town/canvas.h"
#include "server/town/spots.h"

namespace town {

// Draws a view of a spot in the light of its opening hours, identical each time.
Canvas Postcard(const SpotFacts& spot);

}  // namespace town
