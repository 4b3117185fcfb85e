#pragma once

#include "engine/canvas/canvas_group.h"

namespace ui::theme {

engine::Colour ByNight(const engine::Graphic& graphic, const engine::Colour& byDay, float share);

// Recolours the interface: navy paper and light text at night. It changes together with the light on the map.
inline engine::Recolouring night{ByNight};

}  // namespace ui::theme
