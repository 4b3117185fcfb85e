#pragma once

#include "field/meshes/props.h"

namespace field {

// The small things that stand on painted blocks, by the number of the master table BlockProps: shrubs,
// lanterns, cabbages, cherry trees. Larger than life, so that they read from above. An unknown number gives a
// plain stone.
PropMesh BuildPropModel(int id);
inline constexpr int kPropModels = 17;
PropMesh BuildStreetLamp();
inline constexpr float kLampHeight = 8.6f;  // of its light

}  // namespace field
