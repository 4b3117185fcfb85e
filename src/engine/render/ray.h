#pragma once

#include <glm/vec3.hpp>
#include <optional>

namespace engine {

struct Ray {
  glm::vec3 origin{0};
  glm::vec3 direction{0, 0, 1};  // of length 1
  glm::vec3 At(float distance) const { return origin + direction * distance; }
};

// Where the ray meets the level plane at this height; nothing for a ray that doesn't go down to it.
std::optional<glm::vec3> GroundPoint(const Ray& ray, float height = 0);

}  // namespace engine
