#pragma once

#include <string>
#include <vector>

#include "engine/geo/geo_point.h"

namespace devtools {

struct Location {
  std::string name;
  engine::GeoPoint place;
};
// Reads the places in assets/devtools/locations.json.
std::vector<Location> ReadLocations();

}  // namespace devtools
