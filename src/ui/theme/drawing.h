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

}  // namespace ui::theme
