/*
 * Reads named places from a JSON asset into a list, and turns problems with its content into a
 * warning instead of an exception.
 */
#include "devtools/start/locations.h"

#include <spdlog/spdlog.h>

#include <nlohmann/json.hpp>

#include "engine/files/files.h"
#include "engine/scene/catalogue.h"

namespace devtools {

std::vector<Location> ReadLocations() {
  const auto file = engine::Catalogue::Current().assets() / "devtools/locations.json";
  std::vector<Location> locations;
  try {
    // An unreadable file counts as "{}", whose lack of "locations" throws and so ends in the
    // warning below. If the third entry is faulty, the first two are still returned.
    const auto content = nlohmann::json::parse(engine::ReadFile(file).value_or("{}"));
    for (const auto& location : content.at("locations"))
      locations.push_back({location.at("name"), {location.at("x"), location.at("y")}});
  } catch (const nlohmann::json::exception& error) {
    spdlog::warn("{}: {}", file.string(), error.what());
  }
  return locations;
}

}  // namespace devtools
