#pragma once

#include "field/meshes/props.h"

namespace field {

// Returns the model of a prop on painted blocks, such as a shrub, a lantern or a cherry tree, by its number
// in the master table BlockProps. Props are larger than life, so that they are recognisable from above. An
// unknown number gives a plain stone.
PropMesh BuildPropModel(int id);
inline constexpr int kPropModels = 17;
PropMesh BuildStreetLamp();
inline constexpr float kLampHeight = 8.6f;  // height of the lamp's light

}  // namespace field
