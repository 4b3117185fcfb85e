#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

#include "server/town/ground.h"

namespace server {

// Every place that a request names is read here. A place that isn't on the map is refused: the town would
// look for it without end.
town::Place ReadPlace(std::string_view lat, std::string_view lng);
town::Place ReadPlace(const nlohmann::json& record);  // its members lat and lng

}  // namespace server
