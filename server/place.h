#pragma once

#include <nlohmann/json.hpp>
#include <string_view>

#include "server/town/ground.h"

namespace server {

// Read a place from a request. Places outside the map are refused, because the town would search for them
// forever.
town::Place ReadPlace(std::string_view lat, std::string_view lng);
town::Place ReadPlace(const nlohmann::json& record);  // has the members lat and lng

}  // namespace server
