#pragma once

#include "engine/geo/geo_point.h"

namespace framework::MapMath {

// Returns the metres between two locations; accurate for walking distances.
double CalculateDistanceHubeny(const engine::GeoPoint& location0, const engine::GeoPoint& location1);

}  // namespace framework::MapMath
