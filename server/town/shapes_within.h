#pragma once

#include <optional>
#include <string>

#include "server/town/text.h"
#include "tiles/schema/map-blocks.pb.h"

namespace town {

// The smaller regions that one is made of, as exactly as its own layer shows them: the quarters of a
// municipality, with their names, the municipalities of a prefecture, the prefectures. They lie around the
// only place in it. None for another id.
std::optional<mapgeo::TileData> ShapesWithin(const std::string& region, Language language = &Text::ja);

}  // namespace town
