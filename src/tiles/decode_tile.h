#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <string_view>

#include "tiles/tile_data.h"

namespace tiles {

// Decodes a tile as the server sends it. `tileCoord` is its x, y and zoom. Blocks, places and spots that
// break the rules of the format are left out and logged, so all other code may rely on these rules. Returns
// null if the bytes aren't a tile. May run on any thread.
std::shared_ptr<const TileData> DecodeTile(std::string_view bytes, const glm::ivec3& tileCoord);

}  // namespace tiles
