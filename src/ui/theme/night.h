#pragma once

#include "engine/canvas/canvas_group.h"

namespace ui::theme {

// Returns the colour that a graphic has by night. `share` is 0 by day and 1 in the middle of the night.
engine::Colour ByNight(engine::Graphic::Role role, const engine::Colour& byDay, float share);

// Recolours the interface: navy paper and light text at night. It changes together with the light on the map.
inline engine::Recolouring night{ByNight};

}  // namespace ui::theme
