/*
 * Tests boxes against six planes taken from a view-projection matrix; a box is dropped only if it
 * lies wholly behind one plane.
 */
#include "engine/render/frustum.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

namespace engine {

Frustum::Frustum(const glm::mat4& viewProjection) {
  const glm::mat4 rows = glm::transpose(viewProjection);
  for (int axis = 0; axis < 3; ++axis) {
    // In clip space -w <= x <= w, so w + x >= 0 gives one plane and w - x >= 0 the opposite one.
    planes_[axis * 2] = rows[3] + rows[axis];
    planes_[axis * 2 + 1] = rows[3] - rows[axis];
  }
}

bool Frustum::Sees(const Bounds& box, const glm::mat4& place) const {
  const glm::vec3 centre = place * glm::vec4(box.centre(), 1);
  const glm::vec3 half = box.extent();
  const glm::vec3 extent = glm::abs(glm::vec3(place[0])) * half.x + glm::abs(glm::vec3(place[1])) * half.y +
                           glm::abs(glm::vec3(place[2])) * half.z;
  for (const glm::vec4& plane : planes_) {
    const glm::vec3 inwards(plane);
    // The last product is how far the box reaches along the plane's normal.
    if (glm::dot(inwards, centre) + plane.w + glm::dot(glm::abs(inwards), extent) < 0) return false;
  }
  return true;
}

}  // namespace engine
