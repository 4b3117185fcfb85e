#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <limits>
#include <vector>

#include "tiles/tile_data.h"

namespace field {

// The arrays of one mesh: clockwise triangles, seen from above. uv is empty where the look needs none.
struct MeshData {
  std::vector<glm::vec3> vertices;
  std::vector<glm::vec2> uv;
  std::vector<std::uint32_t> triangles;
};

// A block's polygons in world units around the tile's centre, one after the other: what all its meshes are
// made from, and what points are tested against.
struct MeshPlan {
  std::vector<glm::vec3> vertices;
  std::vector<int> triangles;
  std::vector<int> flags;     // two a vertex: its west-or-east and its south-or-north border of the tile
  std::vector<int> segments;  // where each ring ends
  // x and z. Without polygons the smallest is endless and the largest minus that.
  glm::vec2 minVertex{std::numeric_limits<float>::infinity()},
      maxVertex{-std::numeric_limits<float>::infinity()};
};

// omitSmallPolygons leaves out those that are less than a closed triangle.
MeshPlan CreatePlan(const tiles::TileBlock& block, bool omitSmallPolygons);

}  // namespace field
