#pragma once

#include "engine/canvas/image.h"

namespace ui::theme {

// Adds the game's sign, slightly tilted.
engine::Image& AddGameSign(engine::Object& parent, float size);

}  // namespace ui::theme
