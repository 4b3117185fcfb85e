#pragma once

#include <functional>
#include <string_view>

#include "engine/render/sprite.h"

namespace ui::theme {

inline constexpr float kPixels = 2;  // of drawn sprites, for a unit of the canvas

// A white square sprite whose alpha is asked for at the middle of each pixel, in units from the upper left.
std::shared_ptr<engine::Sprite> Draw(float size, const std::function<float(glm::vec2)>& alpha);

// The part of a pixel that a shape covers, whose edge is this far away; negative within.
inline float Covered(float distance) { return .5f - distance * kPixels; }

// One sprite for all who show the same shape.
std::shared_ptr<engine::Sprite> Shared(std::string_view shape, float size, float width,
                                       const std::function<std::shared_ptr<engine::Sprite>()>& make);

// Lines of one width, on a field of 24 by 24, y down. M begins a line at a point, L goes on to one, Z back to
// the beginning; O is a circle: middle, radius; A an arc: middle, radius, from and to in degrees, clockwise
// from the right.
std::shared_ptr<engine::Sprite> DrawLines(const char* drawing);

}  // namespace ui::theme
