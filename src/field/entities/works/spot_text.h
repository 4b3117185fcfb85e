#pragma once

#include <string>

#include "field/entities/works/spot_work.h"

namespace field {

// Return texts about a spot, in the player's language.
std::string DistanceText(double metres);      // 120 m, 1.25 km
std::string HoursText(const SpotWork& spot);  // opening hours: 9:00–17:00 (until 3 Jan)

}  // namespace field
