#pragma once

#include <functional>
#include <string_view>

#include "engine/render/sprite.h"

namespace ui::theme {

inline constexpr float kPixels = 2;  // pixels per canvas unit, in sprites drawn by code

// Draws a white square sprite. `alpha` returns the opacity at a point, in canvas units from the upper left.
std::shared_ptr<engine::Sprite> Draw(float size, const std::function<float(glm::vec2)>& alpha);

// Returns the share of a pixel that a shape covers. `distance` is that to the edge of the shape, negative
// inside.
inline float Covered(float distance) { return .5f - distance * kPixels; }

// Returns the sprite of a shape. It is made once, and shared by all images with the same shape.
std::shared_ptr<engine::Sprite> Shared(std::string_view shape, float size, float width,
                                       const std::function<std::shared_ptr<engine::Sprite>()>& make);

// Draws lines of one width on a field of 24 by 24, with y pointing down. M begins a line at a point, L
// continues it to a point, Z closes it; O is a circle: centre, radius; A is an arc: centre, radius, start and
// end in degrees, clockwise from the right.
std::shared_ptr<engine::Sprite> DrawLines(const char* drawing);

}  // namespace ui::theme
