// The part of CityBlock that finds points in a block. Each tile that contains a part of the block has
// separate triangles.
#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>
#include <optional>
#include <random>

#include "field/blocks/city_block.h"
#include "framework/maths/collision_utilities.h"

namespace field {

namespace CollisionUtilities = framework::CollisionUtilities;

namespace {

using Triangle = std::array<int, 3>;

Triangle TriangleAt(const MeshPlan& plan, std::size_t first) {
  return {plan.triangles[first], plan.triangles[first + 1], plan.triangles[first + 2]};
}

bool Has(const Triangle& triangle, int corner) { return std::ranges::count(triangle, corner) > 0; }

float Random() {
  static std::minstd_rand random{std::random_device()()};
  return std::uniform_real_distribution<float>()(random);
}

// Returns a triangle that shares an edge with `from`, chosen at random.
std::optional<Triangle> Beside(const MeshPlan& plan, const Triangle& from) {
  const int first = static_cast<int>(Random() * 3) % 3;
  for (int edge = first; edge < first + 3; ++edge) {
    const int a = from[edge % 3], b = from[(edge + 1) % 3];
    for (std::size_t i = 0; i + 2 < plan.triangles.size(); i += 3) {
      const Triangle other = TriangleAt(plan, i);
      if (other != from && Has(other, a) && Has(other, b)) return other;
    }
  }
  return std::nullopt;
}

}  // namespace

bool CityBlock::IsInMesh(const glm::vec3& position) const {
  bool inside = false;
  ForEachBuilder([&](CityBlockBuilder& b) {
    const MeshPlan* plan = b.plan();
    inside = inside || (plan != nullptr && CollisionUtilities::IsInMeshXZ(plan->vertices, plan->triangles,
                                                                          position - b.object().position()));
  });
  return inside;
}

glm::vec3 CityBlock::GetPositionCloseToTapped(const glm::vec3& tappedPosition) const {
  if (IsInMesh(tappedPosition)) return tappedPosition;
  glm::vec3 closest(tappedPosition.x, 0, tappedPosition.z);
  float least = std::numeric_limits<float>::max();
  ForEachBuilder([&](CityBlockBuilder& b) {
    const MeshPlan* plan = b.plan();
    if (plan == nullptr || plan->vertices.empty()) return;
    const glm::vec3 at = b.object().position(), local = tappedPosition - at;
    const glm::vec2 c =
        CollisionUtilities::GetClosestPosition(local, plan->vertices, plan->flags, plan->segments);
    const float distance = glm::distance(c, glm::vec2(local.x, local.z));
    if (distance > least) return;
    least = distance;
    closest = {c.x + at.x, 0, c.y + at.z};
  });
  return closest;
}

glm::vec3 CityBlock::GetRandomPosition(const glm::vec3& position) const {
  std::optional<glm::vec3> found;
  ForEachBuilder([&](CityBlockBuilder& b) {
    const MeshPlan* plan = b.plan();
    const glm::vec3 at = b.object().position(), local = position - at;
    for (std::size_t i = 0; !found && plan != nullptr && i + 2 < plan->triangles.size(); i += 3) {
      const Triangle below = TriangleAt(*plan, i);
      const auto corner = [&](const Triangle& triangle, int which) {
        return plan->vertices[triangle[which]];
      };
      if (!CollisionUtilities::IsInTriangleXZ(corner(below, 0), corner(below, 1), corner(below, 2), local))
        continue;
      const auto beside = Beside(*plan, below);
      if (!beside) continue;
      const glm::vec3 onEdge = glm::mix(corner(*beside, 0), corner(*beside, 1), Random());
      found = at + glm::mix(onEdge, corner(*beside, 2), Random());
    }
  });
  return found.value_or(GetPositionWithin(position));
}

glm::vec3 CityBlock::GetPositionWithin(const glm::vec3& position) const {
  constexpr float kInwards = .01f;  // moves points off the border, by this share of the way to the middle
  glm::vec3 nearest = position;
  float least = std::numeric_limits<float>::max();
  ForEachBuilder([&](CityBlockBuilder& b) {
    const MeshPlan* plan = b.plan();
    const glm::vec3 at = b.object().position();
    for (std::size_t i = 0; plan != nullptr && i + 2 < plan->triangles.size(); i += 3) {
      std::array<glm::vec3, 3> corners;
      for (int k = 0; k < 3; ++k) corners[k] = at + plan->vertices[plan->triangles[i + k]];
      for (int k = 0; k < 3; ++k) {
        const glm::vec3 a = corners[k], way = corners[(k + 1) % 3] - a;
        const float length = glm::dot(way, way);
        const float along = length > 0 ? std::clamp(glm::dot(position - a, way) / length, 0.f, 1.f) : 0;
        const glm::vec3 candidate = a + way * along;
        const float distance = glm::distance(candidate, position);
        if (distance >= least) continue;
        least = distance;
        nearest = glm::mix(candidate, (corners[0] + corners[1] + corners[2]) / 3.f, kInwards);
      }
    }
  });
  return nearest;
}

}  // namespace field
