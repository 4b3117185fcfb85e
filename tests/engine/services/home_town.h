#pragma once

#include "engine/geo/geo_point.h"

namespace engine {

// Where the players of the tests are at home.
inline constexpr GeoPoint kHomeTown{34.5960, 133.7716};

}  // namespace engine
