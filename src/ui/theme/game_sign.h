#pragma once

#include "engine/canvas/image.h"

namespace ui::theme {

// The game's sign, a little askew.
engine::Image& AddGameSign(engine::Object& parent, float size);

}  // namespace ui::theme
