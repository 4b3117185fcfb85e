#pragma once

#include "engine/canvas/slider.h"

namespace ui::theme {

// Stands at the right side of the parent, and reaches beyond it by so much.
engine::Scrollbar& AddScrollbar(engine::Object& parent, float outside);

}  // namespace ui::theme
