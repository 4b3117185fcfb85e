#pragma once

#include <optional>
#include <string>

#include "server/town/text.h"
#include "tiles/schema/map-blocks.pb.h"

namespace town {

// Returns the parts of a region, as exactly as their own layer shows them: the quarters of a municipality,
// with their names, the municipalities of a prefecture, or the prefectures of the country. The tile has a
// single place, to which all coordinates are relative. Returns nothing for an unknown id.
std::optional<mapgeo::TileData> ShapesWithin(const std::string& region, Language language = &Text::ja);

}  // namespace town
