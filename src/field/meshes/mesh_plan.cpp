#include "field/meshes/mesh_plan.h"

#include <glm/common.hpp>

#include "framework/maths/collision_utilities.h"
#include "tiles/constants.h"

namespace field {

MeshPlan CreatePlan(const tiles::TileBlock& block, bool omitSmallPolygons) {
  constexpr float scale = tiles::Constants::GameBaseSize;
  const auto kept = [&](const tiles::TilePolygon& p) { return !omitSmallPolygons || p.vertices.size() >= 4; };

  std::size_t vertices = 0, triangles = 0, segments = 0;
  for (const tiles::TilePolygon& polygon : block.polygons) {
    if (!kept(polygon)) continue;
    vertices += polygon.vertices.size();
    triangles += polygon.indices.size();
    segments += polygon.segments.size();
  }

  MeshPlan plan;
  plan.vertices.reserve(vertices);
  plan.triangles.reserve(triangles);
  plan.flags.reserve(2 * vertices);
  plan.segments.reserve(segments);
  for (const tiles::TilePolygon& polygon : block.polygons) {
    if (!kept(polygon)) continue;
    const int offset = static_cast<int>(plan.vertices.size());
    for (const tiles::PointAndFlag& v : polygon.vertices) {
      plan.vertices.emplace_back(v.x * scale, 0, v.y * scale);
      plan.flags.push_back(v.flag_x);
      plan.flags.push_back(v.flag_y);
    }
    for (int index : polygon.indices) plan.triangles.push_back(offset + index);
    int end = offset;
    for (int length : polygon.segments) plan.segments.push_back(end += length);
    plan.minVertex = glm::min(plan.minVertex, glm::vec2(polygon.min.x, polygon.min.y) * scale);
    plan.maxVertex = glm::max(plan.maxVertex, glm::vec2(polygon.max.x, polygon.max.y) * scale);
  }
  return plan;
}

bool IsInCircle(const MeshPlan& plan, const glm::vec3& middle, float radius) {
  if (middle.x + radius < plan.minVertex.x || middle.x - radius > plan.maxVertex.x ||
      middle.z + radius < plan.minVertex.y || middle.z - radius > plan.maxVertex.y) {
    return false;
  }
  return framework::CollisionUtilities::IsInAreaOrNear(middle, radius, plan.vertices, plan.triangles,
                                                       plan.flags, plan.segments);
}

}  // namespace field
