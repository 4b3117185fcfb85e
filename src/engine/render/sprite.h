#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>
#include <memory>

namespace engine {

struct Texture;

// A part of a texture to be shown as a flat picture. The border stays unscaled when the picture is stretched.
struct Sprite {
  explicit Sprite(std::shared_ptr<Texture> texture);

  std::shared_ptr<Texture> texture;
  glm::vec4 rect;       // pixels of the texture from its lower left corner: x, y, width, height
  glm::vec4 border{0};  // pixels: left, bottom, right, top
  glm::vec2 pivot{.5f, .5f};
  float pixelsPerUnit = 100;

  bool sliced() const { return border != glm::vec4(0); }
  glm::vec2 size() const { return {rect.z, rect.w}; }
};

}  // namespace engine
