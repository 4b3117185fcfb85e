#pragma once

#include <vector>

#include "field/meshes/mesh_plan.h"

namespace field {

// Creates the filled area of a block: one mesh, or several with whole triangles from 30,000 vertices on. For
// fewer than three vertices, there is no mesh or, with keepEmpty, an empty one.
std::vector<MeshData> CreateGrounds(const MeshPlan& plan, bool keepEmpty);

}  // namespace field
