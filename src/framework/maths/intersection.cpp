/*
 * Measures segments with dot and cross products and takes no square root. The clamps at the ends
 * come before the divisions, so a segment of no length never divides by zero.
 */
#include "framework/maths/intersection.h"

#include <glm/geometric.hpp>

namespace framework::Intersection {

void ClosestPosition(glm::vec2& o, float& t, const glm::vec2& a, const glm::vec2& b, const glm::vec2& p) {
  const glm::vec2 d = b - a;
  const float along = glm::dot(p - a, d), whole = glm::dot(d, d);
  if (along <= 0) {
    t = 0;
    o = a;
  } else if (whole <= along) {
    t = 1;
    o = b;
  } else {
    t = along / whole;
    o = a + d * t;
  }
}

bool LineSegments(glm::vec2& intersection, const glm::vec2& p0, const glm::vec2& p1, const glm::vec2& q0,
                  const glm::vec2& q1) {
  intersection = glm::vec2(0);
  const glm::vec2 r = p1 - p0, s = q1 - q0, between = q0 - p0;
  const float denom = r.x * s.y - r.y * s.x;
  if (denom == 0) return false;
  // Solves p0 + r * t = q0 + s * u. For (0,0)-(2,0) and (1,-1)-(1,1), denom is 4 and both u and t
  // are 0.5, which gives (1, 0).
  const float u = (r.y * between.x - r.x * between.y) / denom;
  const float t = (between.x * s.y - between.y * s.x) / denom;
  if (u < 0 || u > 1 || t < 0 || t > 1) return false;
  intersection = p0 + r * t;
  return true;
}

float SqrDistancePointSegment(const glm::vec3& p, const glm::vec3& a, const glm::vec3& b) {
  const glm::vec3 ab = b - a, ap = p - a, bp = p - b;
  const float e = glm::dot(ap, ab), whole = glm::dot(ab, ab);
  if (e <= 0) return glm::dot(ap, ap);
  if (e >= whole) return glm::dot(bp, bp);
  // Pythagoras: the squared distance to a, less the squared part that runs along ab.
  return glm::dot(ap, ap) - e * e / whole;
}

}  // namespace framework::Intersection
