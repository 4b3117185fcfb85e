#pragma once

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string>

#include "engine/geo/geo_point.h"
#include "framework/maths/vector2d.h"

// Conversions between latitude and longitude, the flat world of the field, and the tiles of the map.
//   location        latitude and longitude
//   world position  x east, z north of the game centre; a zoom-16 tile is 500 wide
//   world coord     the whole map as a square of 256, x to the east, y to the south
//   pixel coord     world coord · 2^zoom
//   tile coord      x, y and zoom; x and y wrap around
namespace tiles {

namespace Convert {

using engine::GeoPoint;
using framework::Vector2d;

inline constexpr double kdTileSizeHalf = 128.0;
inline constexpr double kdLatitudeLimit = 85.0511287798066;
inline constexpr double kdPIDivBy128 = 0.02454369260617026;
inline constexpr double kd128DivByPI = 40.74366543152521;
inline constexpr double kdPIDivBy180 = 0.017453292519943295;
inline constexpr double kd180DivByPI = 57.29577951308232;

// Convert relative to the game centre. The results are only as exact as a float distance from the centre,
// which moves to keep these distances small.
glm::vec3 CalculateWorldPosition(const GeoPoint& center, const GeoPoint& location);
GeoPoint WorldPositionToLocation(const GeoPoint& center, const glm::vec3& gameSpacePos);
GeoPoint WorldPositionToLocation(const GeoPoint& center, const glm::vec2& gameSpacePos);  // takes x and z
glm::vec2 Location2WorldCoord(const GeoPoint& center, const GeoPoint& location);  // in zoom-16 tile widths
GeoPoint WorldCoord2Location(const GeoPoint& center, const Vector2d& tileCoord);

// Convert to and from the map of the whole world, whose origin is the north-west corner.
Vector2d Location2WorldCoord(const GeoPoint& location);
GeoPoint WorldCoord2Location(const Vector2d& worldCoord);
Vector2d Location2PixelCoord(const GeoPoint& location, int zoomLevel);
GeoPoint PixelCoord2Location(const Vector2d& pixelCoord, int zoomLevel);
Vector2d WorldCoord2PixelCoord(const Vector2d& worldCoord, int zoomLevel);
Vector2d PixelCoord2WorldCoord(const Vector2d& pixelCoord, int zoomLevel);
glm::ivec2 PixelCoord2TileCoord(const Vector2d& pixelCoord);
glm::ivec2 PixelCoord2TileInnerCoord(const Vector2d& pixelCoord);
Vector2d TileCoord2PixelCoord(int tileCoordX, int tileCoordY);  // returns the north-west corner
GeoPoint TileCoord2Location(const glm::ivec3& tileCoord);       // returns the north-west corner

}  // namespace Convert

// Returns the key of a tile, "zoom-x-y".
std::string CalcTileID(int coordX, int coordY, int coordZ);
std::string CalcTileID(const glm::ivec3& tileCoord);

// Returns a tile whose x and y are wrapped into the map.
glm::ivec3 CalcTile(int zoomLevel, int x, int y);

// Returns the tile that contains a location.
glm::ivec3 TileAt(const engine::GeoPoint& location, int zoomLevel);

}  // namespace tiles
