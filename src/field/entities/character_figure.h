#pragma once

#include "engine/scene/animator.h"

namespace App::Field::Maps {

inline constexpr float kFigureHeight = 7;  // larger than life, as all that stands on the map

// Builds a walker with a cap and a backpack below the object: stands there, looks along its forward
// direction, and swings its limbs as fast as the animator's "Speed" says (0 to 1). "FieldAppeal_1" makes it
// wave. The number of the skin picks its colours.
engine::Animator& BuildCharacterFigure(engine::Object& object, int skinId);

}  // namespace App::Field::Maps
