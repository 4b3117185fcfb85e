#include "tiles/tile_assignment.h"

#include <glm/geometric.hpp>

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

int VectorCell(int window, const glm::ivec3& tile) { return window == 2 ? NarrowCell(tile) : WideCell(tile); }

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

TileAssignment::TileAssignment(LoaderCells& cells) : m_Cells(cells) { m_RasterTiles.fill(kNoTile); }

void TileAssignment::Initialize(const engine::GeoPoint& location) { UpdateRasterNarrow(location, false); }

bool TileAssignment::Update(const engine::GeoPoint& location, int mapLevel, bool reset) {
  for (std::size_t i = 0; i < kVectorLayers.size(); ++i) {
    UpdateLayer(kVectorLayers[i], m_Layers[i], location, mapLevel);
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

void TileAssignment::UpdateLayer(const VectorLayer& layer, LayerState& state,
                                 const engine::GeoPoint& location, int mapLevel) {
  const bool display = layer.levelMin <= mapLevel && mapLevel <= layer.levelMax;
  const int window = m_IsWide ? layer.wideWindow : layer.window;
  if (state.window != window) {
    Release(layer, state);
    state.window = window;
  }
  for (const glm::ivec3& tile : NearestTiles(location, layer.zoom, window)) {
    const int cell = VectorCell(window, tile);
    glm::ivec3& held = state.tileCoordArray[tile.x % window][tile.y % window];
    if (!display) {
      // Every frame: a reply that was on its way may have filled the cell again.
      m_Cells.Teardown(cell, layer.layer, held);
      continue;
    }
    if (held == tile && state.display) continue;
    if (held != tile) m_Cells.Teardown(cell, layer.layer, held);
    m_Cells.Setup(cell, layer.layer, tile);
    held = tile;
  }
  state.display = display;
}

// The window has another size, and with it other cells.
void TileAssignment::Release(const VectorLayer& layer, LayerState& state) {
  for (int x = 0; x < state.window; ++x) {
    for (int y = 0; y < state.window; ++y) {
      const glm::ivec3 tile = state.tileCoordArray[x][y];
      m_Cells.Teardown(VectorCell(state.window, {x, y, layer.zoom}), layer.layer, tile);
    }
  }
  state.display = false;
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
