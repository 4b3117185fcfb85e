#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/object.h"

namespace ui {

// The size that every screen and window is drawn for. Other pictures show at least this much.
inline constexpr glm::vec2 kScreenSize{540, 960};

// A canvas on the screen that scales so that kScreenSize always fits in, however the window is shaped.
void AddScreenCanvas(engine::Object& object, int order);

// Makes the layers of the interface, which outlive every scene: the four of UIRoot, and below "Root System"
// the touch guard and the fade, so that a system window can still be answered while screens change.
engine::Object& CreateLayers();

}  // namespace ui
