#include "tiles/tile_assignment.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "tiles/constants.h"
#include "tiles/convert.h"

namespace tiles {
namespace {

constexpr int kNarrowWideBoundary = 18;  // from this map level on the raster images are narrow
constexpr int kNarrowZooms[] = {13, 15, 17};
constexpr glm::ivec3 kNoTile{-1, -1, -1};

// The wide window from its middle outwards.
constexpr glm::ivec2 kLoadOrder[] = {{1, 1}, {2, 1}, {1, 2}, {2, 2}, {1, 0}, {2, 0}, {1, 3}, {2, 3},
                                     {0, 1}, {0, 2}, {3, 1}, {3, 2}, {0, 0}, {3, 0}, {0, 3}, {3, 3}};

// A window of tiles covers every residue, so each cell of a zoom gets exactly one tile.
int NarrowCell(const glm::ivec3& tile) { return (tile.x % 2 * 2 + tile.y % 2) * 3 + tile.z / 2 % 3; }
int WideCell(const glm::ivec3& tile) {
  return LoaderCells::Narrow + (tile.x % 4 * 4 + tile.y % 4) * 2 + tile.z / 2 % 2;
}

int VectorCell(const glm::ivec3& tile) {
  constexpr int side = LoaderCells::VectorSide;
  return tile.x % side * side + tile.y % side;
}

// The first of the two tiles that are nearest to the location in x and y: its own tile or the one before, by
// the half of the tile that it lies in. Not wrapped.
glm::ivec2 NearestPair(const engine::GeoPoint& location, int zoom) {
  const glm::ivec3 tile = TileAt(location, zoom), quarter = TileAt(location, zoom + 2);
  return {tile.x - (quarter.x % 4 < 2), tile.y - (quarter.y % 4 < 2)};
}

}  // namespace

std::vector<glm::ivec3> NearestTiles(const engine::GeoPoint& location, int zoom, int window) {
  const glm::ivec2 first = NearestPair(location, zoom);
  std::vector<glm::ivec3> tiles;
  for (const glm::ivec2& step : kLoadOrder) {
    const glm::ivec2 from = step - 1;  // the first pair
    if (window == 2 && (from.x < 0 || from.y < 0 || from.x > 1 || from.y > 1)) continue;
    tiles.push_back(CalcTile(zoom, first.x + from.x, first.y + from.y));
  }
  return tiles;
}

std::vector<glm::ivec3> TilesInSight(const engine::GeoPoint& location, int zoom, const glm::vec2& reach) {
  constexpr float most = (LoaderCells::VectorSide - 1) / 2.f;  // so that no two tiles share a cell
  const auto pixel = Convert::Location2PixelCoord(location, zoom);
  const glm::dvec2 at = glm::dvec2(pixel.x, pixel.y) / double{Constants::TileResolution};
  const float width = std::ldexp(Constants::GameBaseSize, Constants::ZoomLevel - zoom);
  const glm::dvec2 half = glm::clamp(reach / width, .5f, most);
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

TileAssignment::TileAssignment(LoaderCells& cells) : m_Cells(cells) { m_RasterTiles.fill(kNoTile); }

void TileAssignment::Initialize(const engine::GeoPoint& location) { UpdateRasterNarrow(location, false); }

bool TileAssignment::Update(const engine::GeoPoint& location, int mapLevel, bool reset) {
  for (std::size_t i = 0; i < kVectorLayers.size(); ++i) {
    UpdateLayer(kVectorLayers[i], m_VectorTiles[i], location, mapLevel);
  }

  constexpr int narrow = LoaderCells::Narrow, all = narrow + LoaderCells::Wide;
  const Range range = mapLevel >= kNarrowWideBoundary ? Range::NARROW : Range::WIDE;
  bool destroyed = false;
  if (m_Range != range) {
    destroyed = range == Range::NARROW ? TeardownRaster(narrow, all) : TeardownRaster(0, narrow);
    m_Range = range;
  }
  destroyed |= range == Range::NARROW ? UpdateRasterNarrow(location, reset)
                                      : UpdateRasterWide(location, mapLevel, reset);
  return destroyed;
}

void TileAssignment::UpdateLayer(const VectorLayer& layer, std::vector<glm::ivec3>& held,
                                 const engine::GeoPoint& location, int mapLevel) {
  std::vector<glm::ivec3> wanted;
  if (layer.levelMin <= mapLevel && mapLevel <= layer.levelMax)
    wanted = TilesInSight(location, layer.zoom, m_Reach);
  const auto isIn = [](const std::vector<glm::ivec3>& tiles, const glm::ivec3& tile) {
    return std::ranges::find(tiles, tile) != tiles.end();
  };
  for (const glm::ivec3& tile : held) {
    if (!isIn(wanted, tile)) m_Cells.Teardown(VectorCell(tile), layer.layer, tile);
  }
  for (const glm::ivec3& tile : wanted) {
    if (!isIn(held, tile)) m_Cells.Setup(VectorCell(tile), layer.layer, tile);
  }
  held = std::move(wanted);
}

bool TileAssignment::UpdateRasterNarrow(const engine::GeoPoint& location, bool reset) {
  bool destroyed = false;
  for (int zoom : kNarrowZooms) {
    for (const glm::ivec3& tile : NearestTiles(location, zoom)) {
      destroyed |= AssignRaster(NarrowCell(tile), tile, reset);
    }
  }
  return destroyed;
}

bool TileAssignment::UpdateRasterWide(const engine::GeoPoint& location, int mapLevel, bool reset) {
  bool destroyed = false;
  const int base = (mapLevel & ~1) - 1;
  for (int zoom : {base, base + 2}) {
    if (zoom < 2) continue;
    for (const glm::ivec3& tile : NearestTiles(location, zoom, 4))
      destroyed |= AssignRaster(WideCell(tile), tile, reset);
  }
  return destroyed;
}

bool TileAssignment::AssignRaster(int cell, const glm::ivec3& tile, bool reset) {
  glm::ivec3& held = m_RasterTiles[cell];
  if (held == tile && !reset) return false;
  const bool destroyed = m_Cells.Teardown(cell, TileLayer::Raster, held);
  held = tile;
  m_Cells.Setup(cell, TileLayer::Raster, tile);
  return destroyed;
}

bool TileAssignment::TeardownRaster(int firstCell, int lastCell) {
  bool any = false;
  for (int cell = firstCell; cell < lastCell; ++cell) {
    if (!m_Cells.Teardown(cell, TileLayer::Raster, m_RasterTiles[cell])) continue;
    m_RasterTiles[cell] = kNoTile;
    any = true;
  }
  return any;
}

glm::vec3 LoadPoint::Follow(const glm::vec3& camera) {
  constexpr float reach = 100;
  const glm::vec3 target(camera.x, 0, camera.z);
  const glm::vec3 behind = m_LoadBasePositionPre - target;
  const float distance = glm::length(behind);
  if (distance > reach) {
    m_LoadBasePositionPre = target + behind * (reach * .9f / distance);
  } else {
    m_LoadBasePositionPre += (target - m_LoadBasePositionPre) * .2f;
    m_LoadBasePositionNow = m_LoadBasePositionPre;
  }
  return m_LoadBasePositionNow;
}

void LoadPoint::Shift(const glm::vec3& worldShift) {
  m_LoadBasePositionNow += worldShift;
  m_LoadBasePositionPre += worldShift;
}

}  // namespace tiles
