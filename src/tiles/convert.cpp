#include "tiles/convert.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "framework/maths/mathd.h"
#include "tiles/constants.h"

namespace tiles {

namespace Convert {
namespace {

namespace Mathd = framework::Mathd;

double Mercator(double sine) { return std::log((sine + 1) / (1 - sine)); }
double InverseMercator(double exponent) {  // returns the sine of the latitude
  const double e = std::exp(exponent);
  return (e - 1) / (e + 1);
}

}  // namespace

glm::vec3 CalculateWorldPosition(const GeoPoint& center, const GeoPoint& location) {
  const glm::vec2 coord = Location2WorldCoord(center, location) * Constants::GameBaseSize;
  return {coord.x, 0, coord.y};
}

GeoPoint WorldPositionToLocation(const GeoPoint& center, const glm::vec3& gameSpacePos) {
  return WorldPositionToLocation(center, glm::vec2(gameSpacePos.x, gameSpacePos.z));
}

GeoPoint WorldPositionToLocation(const GeoPoint& center, const glm::vec2& gameSpacePos) {
  return WorldCoord2Location(center, Vector2d{gameSpacePos.x, gameSpacePos.y} / Constants::GameBaseSize);
}

// Projects relative to `center`, with the rounded constants of Mathd. The projection of the whole world uses
// exact ones.
glm::vec2 Location2WorldCoord(const GeoPoint& center, const GeoPoint& location) {
  const double a = Mercator(std::sin(center.latitude * Mathd::Deg2Rad));
  const double b = Mercator(std::sin(location.latitude * Mathd::Deg2Rad));
  return {static_cast<float>(center.longitude - location.longitude) * -Constants::PPConstA,
          static_cast<float>(a - b) * -Constants::PPConstB};
}

GeoPoint WorldCoord2Location(const GeoPoint& center, const Vector2d& tileCoord) {
  const double a = Mercator(std::sin(center.latitude * Mathd::Deg2Rad));
  const double sine = InverseMercator(tileCoord.y / Constants::PPConstB + a);
  return {std::asin(sine) * Mathd::Rad2Deg, center.longitude + tileCoord.x / Constants::PPConstA};
}

Vector2d Location2WorldCoord(const GeoPoint& location) {
  const double latitude = std::clamp(location.latitude, -kdLatitudeLimit, kdLatitudeLimit) * kdPIDivBy180;
  const double longitude = location.longitude * kdPIDivBy180;
  return {(longitude + M_PI) * kd128DivByPI,
          Mercator(std::sin(latitude)) * (-kd128DivByPI / 2) + kdTileSizeHalf};
}

GeoPoint WorldCoord2Location(const Vector2d& worldCoord) {
  const double sine = InverseMercator((kdTileSizeHalf - worldCoord.y) * (kdPIDivBy128 * 2));
  return {std::asin(std::clamp(sine, -1.0, 1.0)) * kd180DivByPI,
          (worldCoord.x * kdPIDivBy128 - M_PI) * kd180DivByPI};
}

Vector2d Location2PixelCoord(const GeoPoint& location, int zoomLevel) {
  return WorldCoord2PixelCoord(Location2WorldCoord(location), zoomLevel);
}

GeoPoint PixelCoord2Location(const Vector2d& pixelCoord, int zoomLevel) {
  return WorldCoord2Location(PixelCoord2WorldCoord(pixelCoord, zoomLevel));
}

Vector2d WorldCoord2PixelCoord(const Vector2d& worldCoord, int zoomLevel) {
  return worldCoord * std::exp2(zoomLevel);
}

Vector2d PixelCoord2WorldCoord(const Vector2d& pixelCoord, int zoomLevel) {
  return pixelCoord * std::exp2(-zoomLevel);
}

glm::ivec2 PixelCoord2TileCoord(const Vector2d& pixelCoord) {
  constexpr double tiles = 1.0 / Constants::TileResolution;
  return {std::floor(pixelCoord.x * tiles), std::floor(pixelCoord.y * tiles)};
}

glm::ivec2 PixelCoord2TileInnerCoord(const Vector2d& pixelCoord) {
  return {std::floor(std::fmod(pixelCoord.x, Constants::TileResolution)),
          std::floor(std::fmod(pixelCoord.y, Constants::TileResolution))};
}

Vector2d TileCoord2PixelCoord(int tileCoordX, int tileCoordY) {
  return {double{Constants::TileResolution} * tileCoordX, double{Constants::TileResolution} * tileCoordY};
}

GeoPoint TileCoord2Location(const glm::ivec3& tileCoord) {
  return PixelCoord2Location(TileCoord2PixelCoord(tileCoord.x, tileCoord.y), tileCoord.z);
}

}  // namespace Convert

std::string CalcTileID(int coordX, int coordY, int coordZ) {
  return fmt::format("{}-{}-{}", coordZ, coordX, coordY);
}

std::string CalcTileID(const glm::ivec3& tileCoord) {
  return CalcTileID(tileCoord.x, tileCoord.y, tileCoord.z);
}

glm::ivec3 CalcTile(int zoomLevel, int x, int y) {
  const int mask = (1 << zoomLevel) - 1;
  return {x & mask, y & mask, zoomLevel};
}

glm::ivec3 TileAt(const engine::GeoPoint& location, int zoomLevel) {
  const glm::ivec2 tile = Convert::PixelCoord2TileCoord(Convert::Location2PixelCoord(location, zoomLevel));
  return CalcTile(zoomLevel, tile.x, tile.y);
}

}  // namespace tiles
