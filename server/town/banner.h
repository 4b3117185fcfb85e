#pragma once

#include <string_view>

#include "server/town/canvas.h"

namespace town {

// Draws the banner of an event or offer, identical each time. Unknown names get a view of the town.
Canvas Banner(std::string_view name);

}  // namespace town
