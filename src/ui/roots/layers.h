#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/object.h"

namespace ui {

// The size in canvas units that every screen and window is designed for. Displays of other shapes show more
// than that.
inline constexpr glm::vec2 kScreenSize{540, 960};

// Adds a canvas that covers the display, and that scales so that kScreenSize always fits into it.
void AddScreenCanvas(engine::Object& object, int order);

// Creates the layers of the interface, which outlive every scene: the four of UIRoot, and below "Root System"
// the touch guard and the fade, so that a system window can still be answered while screens change.
engine::Object& CreateLayers();

}  // namespace ui
