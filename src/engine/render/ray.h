#pragma once

#include <glm/vec3.hpp>
#include <optional>

namespace engine {

struct Ray {
  glm::vec3 origin{0};
  glm::vec3 direction{0, 0, 1};  // always has length 1
  glm::vec3 At(float distance) const { return origin + direction * distance; }
};

// Returns the point where a ray meets the horizontal plane at a height, or nullopt if the ray doesn't lead
// down to the plane.
std::optional<glm::vec3> GroundPoint(const Ray& ray, float height = 0);

}  // namespace engine
