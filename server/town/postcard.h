#pragma once

#include "server/town/canvas.h"
#include "server/town/spots.h"

namespace town {

// A painted view of a spot, always the same one, in the light of the hours at which it is open.
Canvas Postcard(const SpotFacts& spot);

}  // namespace town
