#include "field/world/look_points.h"

#include <glm/geometric.hpp>

namespace field {

void LookPointManager::AddLookPoint(ILookPoint& lookPoint) {
  const std::string name = lookPoint.name();
  if (m_LookPointDictionary.Find(name) == nullptr) m_LookPointDictionary.Set(name, lookPoint);
}

void LookPointManager::RemoveLookPoint(const ILookPoint& lookPoint) {
  m_LookPointDictionary.Take(lookPoint.name());
}

std::optional<glm::vec3> LookPointManager::GetLookPoint(const glm::vec3& position, float radius) const {
  std::optional<glm::vec3> nearest;
  float least = radius;
  m_LookPointDictionary.ForEach([&](const std::string&, const ILookPoint& lookPoint) {
    const glm::vec3 at = lookPoint.lookPosition();
    const float distance = glm::distance(position, at);
    if (nearest ? distance >= least : distance > radius) return;
    nearest = at;
    least = distance;
  });
  return nearest;
}

}  // namespace field
