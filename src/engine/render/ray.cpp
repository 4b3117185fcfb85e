#include "engine/render/ray.h"

namespace engine {

std::optional<glm::vec3> GroundPoint(const Ray& ray, float height) {
  if (ray.direction.y > -1e-6f || ray.origin.y < height) return std::nullopt;
  return ray.At((height - ray.origin.y) / ray.direction.y);
}

}  // namespace engine
