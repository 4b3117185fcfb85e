#include "field/world/look_points.h"

#include <glm/geometric.hpp>

namespace field {

void LookPointManager::AddLookPoint(ILookPoint& lookPoint) {
  const std::string name = lookPoint.name();
  if (points_.Find(name) == nullptr) points_.Set(name, lookPoint);
}

void LookPointManager::RemoveLookPoint(const ILookPoint& lookPoint) { points_.Take(lookPoint.name()); }

std::optional<glm::vec3> LookPointManager::GetLookPoint(const glm::vec3& position, float radius) const {
  std::optional<glm::vec3> nearest;
  float least = radius;
  points_.ForEach([&](const std::string&, const ILookPoint& lookPoint) {
    const glm::vec3 at = lookPoint.lookPosition();
    const float distance = glm::distance(position, at);
    if (nearest ? distance >= least : distance > radius) return;
    nearest = at;
    least = distance;
  });
  return nearest;
}

}  // namespace field
