#include "framework/maths/collision_utilities.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <limits>

#include "framework/maths/intersection.h"

namespace framework::CollisionUtilities {
namespace {

glm::vec2 Flat(const glm::vec3& v) { return {v.x, v.z}; }

float CrossXZ(const glm::vec3& u, const glm::vec3& v) { return u.x * v.z - u.z * v.x; }

// Calls visit(point) with the closest point of each edge of the border, ring by ring, until it returns true.
template <class Visit>
bool AnyClosest(const glm::vec2& position, Vertices vertices, Numbers flags, Numbers segments, Visit visit) {
  const int count = static_cast<int>(vertices.size());
  const int rings = segments.size() < 2 ? 1 : static_cast<int>(segments.size());
  int first = 0;
  for (int ring = 0; ring < rings; ++ring) {
    const int end = rings == 1 ? count : std::min(segments[ring], count);
    for (int k = first; k < end; ++k) {
      const int next = k + 1 < end ? k + 1 : first;
      if (IsCuttingEdge(flags, k, next)) continue;
      glm::vec2 closest;
      float t;
      Intersection::ClosestPosition(closest, t, Flat(vertices[k]), Flat(vertices[next]), position);
      if (visit(closest)) return true;
    }
    first = end;
  }
  return false;
}

// Whether inside(a, b, c) holds for one of the triangles.
template <class Inside>
bool AnyTriangle(Vertices vertices, Numbers indices, Inside inside) {
  for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
    if (inside(vertices[indices[i]], vertices[indices[i + 1]], vertices[indices[i + 2]])) return true;
  }
  return false;
}

}  // namespace

bool IsInAreaXZ(const glm::vec3& p, Vertices vertices, Numbers indices) {
  return AnyTriangle(vertices, indices, [&](const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
    return CrossXZ(b - a, p - b) < 0 && CrossXZ(c - b, p - c) < 0 && CrossXZ(a - c, p - a) < 0;
  });
}

bool IsInAreaOrNear(const glm::vec3& position, float radius, Vertices vertices, Numbers indices,
                    Numbers flags, Numbers segments) {
  const glm::vec2 p = Flat(position);
  return IsInAreaXZ(position, vertices, indices) ||
         AnyClosest(p, vertices, flags, segments,
                    [&](const glm::vec2& closest) { return glm::length(closest - p) < radius; });
}

glm::vec2 GetClosestPosition(const glm::vec3& position, Vertices vertices, Numbers flags, Numbers segments) {
  const glm::vec2 p = Flat(position);
  glm::vec2 best = p;
  float shortest = std::numeric_limits<float>::max();
  AnyClosest(p, vertices, flags, segments, [&](const glm::vec2& closest) {
    const float distance = glm::dot(closest - p, closest - p);
    if (distance <= shortest) {  // the last of several equally close points counts
      shortest = distance;
      best = closest;
    }
    return false;
  });
  return best;
}

bool IsCuttingEdge(Numbers flags, int from, int to) {
  const std::size_t c = 2 * from, n = 2 * to;
  if (c + 1 >= flags.size() || n + 1 >= flags.size()) return true;
  return (flags[c] == flags[n] && flags[c] != 0) || (flags[c + 1] == flags[n + 1] && flags[c + 1] != 0);
}

bool IsInMeshXZ(Vertices vertices, Numbers indices, const glm::vec3& position) {
  return AnyTriangle(vertices, indices, [&](const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
    return IsInTriangleXZ(a, b, c, position);
  });
}

bool IsInTriangleXZ(const glm::vec3& va, const glm::vec3& vb, const glm::vec3& vc, const glm::vec3& vp) {
  const float c1 = CrossXZ(vb - va, vp - vb);
  return c1 * CrossXZ(vc - vb, vp - vc) > 0 && c1 * CrossXZ(va - vc, vp - va) > 0;
}

float SqrDistancePointSegmentXZ(const glm::vec3& p, const glm::vec3& a, const glm::vec3& b) {
  return Intersection::SqrDistancePointSegment({p.x, 0, p.z}, {a.x, 0, a.z}, {b.x, 0, b.z});
}

}  // namespace framework::CollisionUtilities
