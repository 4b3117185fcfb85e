#pragma once

#include "engine/canvas/slider.h"

namespace ui::theme {

// Adds a scrollbar to the right edge of the parent, which extends beyond the edge by `outside`.
engine::Scrollbar& AddScrollbar(engine::Object& parent, float outside);

}  // namespace ui::theme
