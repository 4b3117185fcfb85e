#pragma once

#include "engine/canvas/canvas_group.h"

namespace ui::theme {

engine::Colour ByNight(const engine::Graphic& graphic, const engine::Colour& byDay, float share);

// Navy paper and light words, for the groups that lie over the map. They go with the light there.
inline engine::Recolouring night{ByNight};

}  // namespace ui::theme
