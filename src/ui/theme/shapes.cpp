/*
 * Computes white textures from formulas and wraps them as sliced sprites. A request goes through
 * Shared, which returns a kept sprite or has DrawSquare make one. DrawSquare turns each point into
 * its distance from a rounded square, and Draw samples the resulting alpha pixel by pixel.
 */
#include "ui/theme/shapes.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <map>
#include <tuple>

#include "engine/render/texture.h"
#include "ui/theme/drawing.h"

namespace ui::theme {

using engine::Sprite;
using engine::Texture;

std::shared_ptr<Sprite> Draw(float size, const std::function<float(glm::vec2)>& alpha) {
  const int pixels = static_cast<int>(std::ceil(size * kPixels));
  auto texture = std::make_shared<Texture>(pixels, pixels);
  std::uint8_t* p = texture->pixels.data();
  for (int y = 0; y < pixels; ++y) {
    for (int x = 0; x < pixels; ++x) {
      *p++ = 255, *p++ = 255, *p++ = 255;
      *p++ = std::lround(255 * std::clamp(alpha((glm::vec2(x, y) + .5f) / kPixels), 0.f, 1.f));
    }
  }
  auto sprite = std::make_shared<Sprite>(texture);
  // The texture has kPixels pixels for each unit, so this keeps the sprite at its size in units.
  sprite->pixelsPerUnit *= kPixels;
  return sprite;
}

std::shared_ptr<Sprite> Shared(std::string_view shape, float size, float width,
                               const std::function<std::shared_ptr<Sprite>()>& make) {
  // The keys hold views, so `shape` must be text that outlives the map, such as a literal.
  static std::map<std::tuple<std::string_view, float, float>, std::shared_ptr<Sprite>> all;
  std::shared_ptr<Sprite>& sprite = all[{shape, size, width}];
  if (sprite == nullptr) sprite = make();
  return sprite;
}

namespace {

// Draws a sliced sprite of a rounded square. `alpha` takes the distance from the edge of the square, negative
// inside.
std::shared_ptr<Sprite> DrawSquare(float radius, float margin, const std::function<float(float)>& alpha) {
  const float half = radius + 1;  // leaves a straight piece in the middle, which is stretched
  auto sprite = Draw((half + margin) * 2, [&](glm::vec2 at) {
    // With radius 10 and no margin, half is 11. The middle of a side then gives beyond (10, -1)
    // and distance 0, the centre (-1, -1) and distance -11.
    const glm::vec2 beyond = glm::abs(at - (half + margin)) - (half - radius);
    const float outside = glm::length(glm::max(beyond, 0.f));
    return alpha(outside + std::min(std::max(beyond.x, beyond.y), 0.f) - radius);
  });
  sprite->border = glm::vec4((radius + margin) * kPixels);
  return sprite;
}

}  // namespace

std::shared_ptr<Sprite> Rounded(float radius) {
  return Shared("Rounded", radius, 0, [radius] { return DrawSquare(radius, 0, Covered); });
}

std::shared_ptr<Sprite> RoundedLine(float radius, float width) {
  return Shared("RoundedLine", radius, width, [=] {
    // With width 2, distances from -2 to 0 become 0 or less, so the line lies inside the edge.
    return DrawSquare(radius, 0,
                      [=](float distance) { return Covered(std::abs(distance + width / 2) - width / 2); });
  });
}

std::shared_ptr<Sprite> Shadow(float radius, float reach) {
  return Shared("Shadow", radius, reach, [=] {
    return DrawSquare(radius, reach, [reach](float distance) {
      // With reach 8, fade is 1 at -8, .5 on the edge and 0 at 8, where the margin ends.
      const float fade = std::clamp(.5f - distance / (2 * reach), 0.f, 1.f);
      return fade * fade * (3 - 2 * fade);
    });
  });
}

}  // namespace ui::theme
