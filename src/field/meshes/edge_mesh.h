#pragma once

#include <vector>

#include "field/meshes/mesh_plan.h"

// Flat strips along the boundary of a block, in three looks. Edges that exist only because the block was cut
// at its tile's border are left out. tileWidth is the width of the tile in world units. Strips lie to the
// left of the rings, which is inside the block.
namespace field {

// Creates the outline of a city block: a strip lineWidth wide, mitred at the corners. Its vertices have
// height 1 on the boundary and 0 inside. Returns one mesh, or none for fewer than three vertices.
std::vector<MeshData> CreateOutlines(const MeshPlan& plan, float tileWidth, float lineWidth);

// Creates the borders of municipalities and coarser regions: strips that extend lineWidth to both sides, with
// round corners. The first texture coordinate goes from 0 to 1 across the strip. Without `hasJoints`, corners
// have gaps, which can't be seen if the strip is only a pixel wide. Returns one mesh per 6,000 vertices of
// the plan.
std::vector<MeshData> CreateRoundEdges(const MeshPlan& plan, float tileWidth, float lineWidth,
                                       bool hasJoints = true);

// Creates the borders of sections: only the inner half of a strip, with open corners, so that each side of a
// street has the colour of its own section. Returns one mesh per 15,000 vertices of the plan.
std::vector<MeshData> CreateInnerEdges(const MeshPlan& plan, float tileWidth, float lineWidth);

}  // namespace field
