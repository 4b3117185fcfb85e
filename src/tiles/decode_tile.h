#pragma once

#include <glm/vec3.hpp>
#include <memory>
#include <string_view>

#include "tiles/tile_data.h"

namespace tiles {

// Reads a tile as the server sends it. tileCoord is its x, y and zoom. Blocks, places and spots that break
// the rules of the format are left out and named in the log; every other reader may rely on those rules. Null
// when the bytes are no tile. Any thread.
std::shared_ptr<const TileData> DecodeTile(std::string_view bytes, const glm::ivec3& tileCoord);

}  // namespace tiles
