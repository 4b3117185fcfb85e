#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

#include "engine/geo/geo_point.h"

namespace field {

// A square on the ground: x to the east, y to the north.
struct TileRect {
  glm::vec2 min{0};
  float width = 0;
  glm::vec2 centre() const { return min + width / 2; }
};

// Computes where the tiles of every zoom lie in the world around the game centre. The centre is rounded to
// the pixel grid of zoom 17, so that tiles of different zooms meet without a gap.
class TileGrid {
 public:
  void SetCentre(const engine::GeoPoint& location);

  glm::vec3 CentreOf(const glm::ivec3& tileCoord) const {
    const glm::vec2 centre = RectOf(tileCoord).centre();
    return {centre.x, 0, centre.y};
  }
  // Returns the square of a tile, or an empty one for a zoom that doesn't exist. `baseLevel` and `scale` make
  // the tiles smaller when the map is zoomed out.
  TileRect RectOf(const glm::ivec3& tileCoord, int baseLevel = 16, float scale = 1) const;

 private:
  std::int64_t pixelX_ = 0, pixelY_ = 0;  // the centre's pixel at zoom 17
};

}  // namespace field
