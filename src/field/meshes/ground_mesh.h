#pragma once

#include <vector>

#include "field/meshes/mesh_plan.h"

namespace field {

// The filled area of a block: one mesh, or several of whole triangles from 30,000 vertices on. City blocks
// leave out what has fewer than three vertices, region blocks keep it as an empty mesh.
std::vector<MeshData> CreateGrounds(const MeshPlan& plan, bool keepEmpty);

}  // namespace field
