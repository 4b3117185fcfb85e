#include "field/world/tile_grid.h"

#include <cmath>

#include "tiles/constants.h"
#include "tiles/convert.h"

namespace field {

using namespace tiles::Constants;

void TileGrid::SetCentre(const engine::GeoPoint& location) {
  const auto pixel = tiles::Convert::Location2PixelCoord(location, ZoomLevelMax);
  pixelX_ = static_cast<std::int64_t>(std::floor(pixel.x));
  pixelY_ = static_cast<std::int64_t>(std::floor(pixel.y));
}

TileRect TileGrid::RectOf(const glm::ivec3& tileCoord, int baseLevel, float scale) const {
  const int zoom = tileCoord.z;
  if (zoom < ZoomLevelMin || zoom > ZoomLevelMax) return {};
  const float width = std::ldexp(GameBaseSize * scale, baseLevel - zoom);
  // Subtracts whole tiles and pixels within a tile separately, because the pixels of a far tile don't fit
  // into a float.
  const int shift = ZoomLevelMax - zoom + 8;
  const auto steps = [&](std::int64_t tile, std::int64_t pixel) {
    const std::int64_t centreTile = pixel >> shift;
    const float inner = std::ldexp(static_cast<float>(pixel - (centreTile << shift)), -shift);
    return (static_cast<float>(tile - centreTile) - inner) * width;
  };
  // The map repeats beyond its last tile in the east. The nearest copy of the tile counts.
  const std::int64_t around = std::int64_t{1} << zoom, east = tileCoord.x - (pixelX_ >> shift);
  const std::int64_t x = tileCoord.x + (2 * east < -around ? around : 2 * east > around ? -around : 0);
  return {{steps(x, pixelX_), -steps(tileCoord.y, pixelY_) - width}, width};
}

}  // namespace field
