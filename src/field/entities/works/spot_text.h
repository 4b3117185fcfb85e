#pragma once

#include <string>

#include "field/entities/works/spot_work.h"

namespace field {

// What the map and all pages say of a spot, in the player's language.
std::string DistanceText(double metres);      // 120 m, 1.25 km
std::string HoursText(const SpotWork& spot);  // when it is open: 9:00–17:00 (until 3 Jan)

}  // namespace field
