#pragma once

#include <vector>

#include "field/meshes/mesh_plan.h"

// Flat strips along the boundary of a block, in three looks. Edges that only cutting the block along its
// tile's border made are left out; tileWidth is the width of the tile in world units. Strips grow to the left
// of the rings, which is into the block.
namespace field {

// City blocks: lineWidth wide, mitred at the corners. Height 1 on the boundary, 0 inside. One mesh; none for
// fewer than three vertices.
std::vector<MeshData> CreateOutlines(const MeshPlan& plan, float tileWidth, float lineWidth);

// Municipalities and coarser: lineWidth to both sides, with round corners, and 0 to 1 across as the first
// texture coordinate. One mesh per 6,000 vertices of the plan. Where only a pixel of the strip is seen, it
// needs no joints.
std::vector<MeshData> CreateRoundEdges(const MeshPlan& plan, float tileWidth, float lineWidth,
                                       bool hasJoints = true);

// Sections: the inner half of such a strip, with open corners, so that each side of a street has the colour
// of its own section. One mesh per 15,000 vertices of the plan.
std::vector<MeshData> CreateInnerEdges(const MeshPlan& plan, float tileWidth, float lineWidth);

}  // namespace field
