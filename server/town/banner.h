#pragma once

#include <string_view>

#include "server/town/canvas.h"

namespace town {

// A painted strip that announces an event or an offer, always the same one. By its name: those that it
// doesn't know show the town.
Canvas Banner(std::string_view name);

}  // namespace town
