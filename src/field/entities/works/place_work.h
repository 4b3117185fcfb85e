#pragma once

#include <memory>
#include <string>

#include "engine/geo/geo_point.h"

namespace masterdata {
struct BlockPlaceData;
}

namespace field {

// A facility on a city block: a park, a school, a station.
struct PlaceWork {
  std::string uniqId, name;
  int functionId = 0;
  engine::GeoPoint location;
  std::shared_ptr<const masterdata::BlockPlaceData> blockPlaceData;  // models and icons of the facility
};

}  // namespace field
