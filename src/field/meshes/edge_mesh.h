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

// Sections: lineWidth wide, lineShift away from the boundary, with open corners and texture coordinates: 0 to
// 1 across, and along each edge a whole number of dashes, about `repeat` per unit: so the dashes of two
// neighbours lie side by side, though their rings begin elsewhere and run against each other. One mesh per
// 15,000 vertices of the plan.
std::vector<MeshData> CreateSimpleEdges(const MeshPlan& plan, float tileWidth, float lineShift,
                                        float lineWidth, float repeat);

}  // namespace field
