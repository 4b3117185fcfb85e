#pragma once

#include <array>
#include <glm/mat4x4.hpp>
#include <glm/vec4.hpp>

#include "engine/render/mesh.h"

namespace engine {

// The space that a camera sees, as six planes that face inwards.
class Frustum {
 public:
  explicit Frustum(const glm::mat4& viewProjection);
  // Whether a box that `place` transforms to world coordinates may be in view.
  bool Sees(const Bounds& box, const glm::mat4& place) const;

 private:
  std::array<glm::vec4, 6> planes_;
};

}  // namespace engine
