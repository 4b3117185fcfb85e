#pragma once

#include "framework/maths/vector2d.h"

namespace Fwk::Core::MapMath {

// Metres between two locations; good for distances of a walk.
double CalculateDistanceHubeny(const Vector2d& location0, const Vector2d& location1);

}  // namespace Fwk::Core::MapMath
