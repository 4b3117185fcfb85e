#pragma once

#include "engine/geo/geo_point.h"

namespace framework::MapMath {

// Metres between two locations; good for distances of a walk.
double CalculateDistanceHubeny(const engine::GeoPoint& location0, const engine::GeoPoint& location1);

}  // namespace framework::MapMath
