#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <limits>
#include <vector>

#include "tiles/tile_data.h"

namespace field {

// The arrays of one mesh: clockwise triangles, seen from above. uv is empty if the shader doesn't need it.
struct MeshData {
  std::vector<glm::vec3> vertices;
  std::vector<glm::vec2> uv;
  std::vector<std::uint32_t> triangles;
};

// A block's polygons, one after the other, in world units around the tile's centre. All meshes of the block
// are made from them, and points are tested against them.
struct MeshPlan {
  std::vector<glm::vec3> vertices;
  std::vector<int> triangles;
  std::vector<int> flags;  // two border flags per vertex: west or east, and south or north side of the tile
  std::vector<int> segments;  // where each ring ends
  // The bounds, as x and z. Without polygons, the smallest is infinite and the largest minus infinity.
  glm::vec2 minVertex{std::numeric_limits<float>::infinity()},
      maxVertex{-std::numeric_limits<float>::infinity()};
};

// Creates the plan of a block. omitSmallPolygons leaves out polygons with too few vertices for a closed
// triangle.
MeshPlan CreatePlan(const tiles::TileBlock& block, bool omitSmallPolygons);

// Whether a block reaches into a circle, whose middle is seen from the tile's centre.
bool IsInCircle(const MeshPlan& plan, const glm::vec3& middle, float radius);

}  // namespace field
