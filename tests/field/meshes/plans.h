#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <vector>

#include "field/meshes/mesh_plan.h"
#include "tests/tiles/square_tile.h"
#include "tiles/decode_tile.h"

// Plans and checks that the mesh tests share.
namespace field {

inline constexpr glm::ivec3 kCityTile{28884, 12603, 15};
inline constexpr float kCityTileWidth = 1000;

inline std::vector<MeshPlan> PlansOf(const glm::ivec3& tileCoord) {
  const auto tile =
      tiles::DecodeTile(SquareTile(tileCoord.z, tileCoord.x, tileCoord.y).SerializeAsString(), tileCoord);
  std::vector<MeshPlan> plans;
  for (const tiles::TileBlock& block : tile->blocks) plans.push_back(CreatePlan(block, false));
  return plans;
}

// Returns a plan that only has outlines. Closes each ring.
inline MeshPlan PlanOfRings(const std::vector<std::vector<glm::vec2>>& rings) {
  MeshPlan plan;
  for (const auto& ring : rings) {
    for (const glm::vec2& v : ring) plan.vertices.emplace_back(v.x, 0, v.y);
    plan.vertices.emplace_back(ring[0].x, 0, ring[0].y);
    plan.segments.push_back(static_cast<int>(plan.vertices.size()));
  }
  plan.flags.resize(2 * plan.vertices.size());
  return plan;
}

// Returns the corners of a circle in counter-clockwise order, as in outer rings.
inline std::vector<glm::vec2> Circle(int corners, float radius) {
  std::vector<glm::vec2> ring;
  for (int i = 0; i < corners; ++i) {
    const float angle = 2 * static_cast<float>(M_PI) * i / corners;
    ring.emplace_back(radius * std::cos(angle), radius * std::sin(angle));
  }
  return ring;
}

// Returns the total area of the triangles. Fails if one of them is counter-clockwise.
inline float ClockwiseArea(const MeshData& mesh) {
  float sum = 0;
  for (std::size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
    const glm::vec3 &a = mesh.vertices.at(mesh.triangles[i]), &b = mesh.vertices.at(mesh.triangles[i + 1]),
                    &c = mesh.vertices.at(mesh.triangles[i + 2]);
    const float area = ((b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z)) / 2;
    EXPECT_GT(area, -1e-3f) << "triangle " << i / 3 << " shows its back";
    sum += area;
  }
  return sum;
}

}  // namespace field
