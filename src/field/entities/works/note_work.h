#pragma once

#include <string>

#include "engine/geo/geo_point.h"

namespace App::Field::Maps {

// A message that the player left at a place on the map.
struct NoteWork {
  std::string uniqId, id;
  std::string viewName;  // of its place
  engine::GeoPoint location;
  std::string title, mapTitle, description;
  bool isVisible = false;
};

}  // namespace App::Field::Maps
