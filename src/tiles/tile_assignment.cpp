#include "tiles/tile_assignment.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <utility>

#include "tiles/constants.h"
#include "tiles/convert.h"

namespace tiles {
namespace {

constexpr int kNarrowWideBoundary = 18;  // from this map level on, the view is near the ground and narrow
constexpr int kNarrowZooms[] = {13, 15, 17};
constexpr float kNear = 2.5f;   // map levels over which a layer is loaded in advance, and stays loaded
constexpr float kPassed = .5f;  // map levels over which a layer fades in, while the camera passes

// The cell of a tile depends on the remainders of its coordinates. All tiles of a window differ in these, so
// each gets a separate cell.
int NarrowCell(const glm::ivec3& tile) { return (tile.x % 2 * 2 + tile.y % 2) * 3 + tile.z / 2 % 3; }
int VectorCell(const glm::ivec3& tile) {
  constexpr int side = LoaderCells::kSide;
  return tile.x % side * side + tile.y % side;
}
int WideCell(const glm::ivec3& tile) { return LoaderCells::kNarrow + VectorCell(tile) * 2 + tile.z / 2 % 2; }

}  // namespace

std::vector<glm::ivec3> NearestTiles(const engine::GeoPoint& location, int zoom) {
  return TilesInSight(location, zoom, glm::vec2(0));
}

std::vector<glm::ivec3> TilesInSight(const engine::GeoPoint& location, int zoom, const glm::vec2& reach,
                                     int least) {
  constexpr float most = (LoaderCells::kSide - 1) / 2.f;  // in a larger window, two tiles would share a cell
  const auto pixel = Convert::Location2PixelCoord(location, zoom);
  const glm::dvec2 at = glm::dvec2(pixel.x, pixel.y) / double{Constants::TileResolution};
  const float width = std::ldexp(Constants::GameBaseSize, Constants::ZoomLevel - zoom);
  const glm::dvec2 half = glm::clamp(reach / width, static_cast<float>(least - 1) / 2, most);
  const glm::ivec2 first = glm::floor(at - half), last = glm::floor(at + half);
  std::vector<std::pair<double, glm::ivec3>> tiles;
  for (int x = first.x; x <= last.x; ++x) {
    for (int y = first.y; y <= last.y; ++y)
      tiles.emplace_back(glm::distance(at, glm::dvec2(x, y) + .5), CalcTile(zoom, x, y));
  }
  std::ranges::stable_sort(tiles, {}, &std::pair<double, glm::ivec3>::first);
  std::vector<glm::ivec3> sorted;
  for (const auto& [distance, tile] : tiles) sorted.push_back(tile);
  return sorted;
}

void TileAssignment::Initialize(const engine::GeoPoint& location) {
  Hold(TileLayer::Raster, rasterTiles_, RasterTiles(location, kNarrowWideBoundary), NarrowCell);
}

bool TileAssignment::Update(const engine::GeoPoint& location, float level, bool reset) {
  // Blocks are seen through the quarters that fade over them, and the raster images show them from 14 on.
  const int mapLevel = static_cast<int>(level > kCityBlocksFrom ? std::max(level, 14.f) : level);
  for (std::size_t i = 0; i < kVectorLayers.size(); ++i) {
    const VectorLayer& layer = kVectorLayers[i];
    const float missing = layer.levelMin - level;
    const bool isNear = missing > 0 && missing <= kNear;
    if (isNear && goal_ < layer.levelMin) continue;
    std::vector<glm::ivec3> tiles;
    if (missing <= 0 || isNear) {
      // On the way in, the edges of the first pictures aren't worth the time.
      const float from = std::clamp(goal_, layer.levelMin, layer.levelMin + kPassed);
      const float farther = layer.comesWhole ? std::exp2(-missing) : std::min(std::exp2(level - from), 1.f);
      tiles = TilesInSight(location, layer.zoom, reach_ * farther);
    }
    Hold(layer.layer, vectorTiles_[i], std::move(tiles), VectorCell);
  }

  const bool isWide = mapLevel < kNarrowWideBoundary, wasWide = std::exchange(isWide_, isWide);
  bool destroyed = false;
  if (reset || isWide != wasWide)
    destroyed = Hold(TileLayer::Raster, rasterTiles_, {}, wasWide ? WideCell : NarrowCell);
  destroyed |=
      Hold(TileLayer::Raster, rasterTiles_, RasterTiles(location, mapLevel), isWide ? WideCell : NarrowCell);
  return destroyed;
}

std::vector<glm::ivec3> TileAssignment::RasterTiles(const engine::GeoPoint& location, int mapLevel) const {
  std::vector<glm::ivec3> tiles;
  const auto add = [&](const std::vector<glm::ivec3>& more) {
    tiles.insert(tiles.end(), more.begin(), more.end());
  };
  if (mapLevel >= kNarrowWideBoundary) {
    for (const int zoom : kNarrowZooms) add(NearestTiles(location, zoom));
    return tiles;
  }
  const int base = (mapLevel & ~1) - 1;
  for (const int zoom : {base, base + 2}) {
    if (zoom >= 2) add(TilesInSight(location, zoom, reach_, 4));
  }
  return tiles;
}

bool TileAssignment::Hold(TileLayer layer, std::vector<glm::ivec3>& held, std::vector<glm::ivec3> wanted,
                          int (*cellOf)(const glm::ivec3& tile)) {
  const auto isIn = [](const std::vector<glm::ivec3>& tiles, const glm::ivec3& tile) {
    return std::ranges::find(tiles, tile) != tiles.end();
  };
  bool destroyed = false;
  for (const glm::ivec3& tile : held) {
    if (!isIn(wanted, tile)) destroyed |= cells_.Teardown(cellOf(tile), layer, tile);
  }
  for (const glm::ivec3& tile : wanted) {
    if (!isIn(held, tile)) cells_.Setup(cellOf(tile), layer, tile);
  }
  held = std::move(wanted);
  return destroyed;
}

glm::vec3 LoadPoint::Follow(const glm::vec3& camera, float reach) {
  const glm::vec3 target(camera.x, 0, camera.z);
  const glm::vec3 behind = trail_ - target;
  const float distance = glm::length(behind);
  if (distance > reach) {
    trail_ = target + behind * (reach * .9f / distance);
  } else {
    trail_ += (target - trail_) * .2f;
    point_ = trail_;
  }
  return point_;
}

void LoadPoint::Shift(const glm::vec3& worldShift) {
  point_ += worldShift;
  trail_ += worldShift;
}

}  // namespace tiles
