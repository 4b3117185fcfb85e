#include "engine/render/mesh.h"

#include <glm/common.hpp>

namespace engine {

void Mesh::RecomputeBounds() {
  bounds = {};
  if (positions.empty()) return;
  bounds = {positions.front(), positions.front()};
  for (const glm::vec3& p : positions) {
    bounds.min = glm::min(bounds.min, p);
    bounds.max = glm::max(bounds.max, p);
  }
}

}  // namespace engine
