#pragma once

#include <array>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/geo/geo_point.h"

namespace tiles {

enum class TileLayer { CityBlocks, MyTiles, Sections, Municipalities, Prefectures, Countries, Raster };

// One vector layer: the zoom of its tiles, the map levels at which it is shown, and how many of its tiles
// cover the picture from side to side: one that is higher than wide, or wider than high.
struct VectorLayer {
  TileLayer layer;
  int zoom;
  int levelMin, levelMax;
  int window, wideWindow;
};

inline constexpr std::array<VectorLayer, 6> kVectorLayers{{
    {TileLayer::CityBlocks, 15, 15, 22, 2, 2},
    {TileLayer::MyTiles, 14, 15, 22, 2, 2},
    {TileLayer::Sections, 13, 14, 22, 2, 2},
    {TileLayer::Municipalities, 10, 10, 14, 2, 4},
    {TileLayer::Prefectures, 8, 8, 10, 2, 4},
    {TileLayer::Countries, 6, 3, 8, 4, 4},
}};

inline constexpr int kCityBlocksZoom = kVectorLayers[0].zoom;

// The tiles nearest to a location: 2 × 2 or 4 × 4 of them.
std::vector<glm::ivec3> NearestTiles(const engine::GeoPoint& location, int zoom, int window = 2);

// The loader cells that the assignment fills, by number: the narrow ones first, then the wide ones. A cell
// holds one tile of each layer. Tearing down what is not there does nothing.
class LoaderCells {
 public:
  static constexpr int Narrow = 2 * 2 * 3;
  static constexpr int Wide = 4 * 4 * 2;

  virtual void Setup(int cell, TileLayer layer, const glm::ivec3& tile) = 0;
  // Whether a raster tile was destroyed.
  virtual bool Teardown(int cell, TileLayer layer, const glm::ivec3& tile) = 0;

 protected:
  ~LoaderCells() = default;
};

// Decides which tile each loader cell holds, from a location and the map level. Each layer covers the tiles
// nearest to the location; the raster images do so near the ground, at three zooms, and cover 4 × 4
// tiles at two zooms when seen from afar. Owned by the map manager.
class TileAssignment {
 public:
  enum class Range { NONE = 0, NARROW = 1, WIDE = 2 };

  explicit TileAssignment(LoaderCells& cells);

  // Requests the raster images of the narrow cells, once the location is known.
  void Initialize(const engine::GeoPoint& location);

  // The shape of the picture, from the next update on.
  void SetWide(bool wide) { m_IsWide = wide; }
  // Every frame. A reset requests all raster images anew. Whether a raster tile was destroyed.
  bool Update(const engine::GeoPoint& location, int mapLevel, bool reset);

  Range range() const { return m_Range; }  // the cells whose raster images are shown

 private:
  struct LayerState {
    bool display = false;
    int window = 0;
    std::array<std::array<glm::ivec3, 4>, 4> tileCoordArray{};  // by x and y, modulo the window
  };

  void UpdateLayer(const VectorLayer& layer, LayerState& state, const engine::GeoPoint& location,
                   int mapLevel);
  bool UpdateRasterNarrow(const engine::GeoPoint& location, bool reset);
  bool UpdateRasterWide(const engine::GeoPoint& location, int mapLevel, bool reset);
  void Release(const VectorLayer& layer, LayerState& state);
  bool AssignRaster(int cell, const glm::ivec3& tile, bool reset);
  bool TeardownRaster(int firstCell, int lastCell);

  LoaderCells& m_Cells;
  Range m_Range = Range::NONE;
  bool m_IsWide = false;
  std::array<LayerState, kVectorLayers.size()> m_Layers;
  std::array<glm::ivec3, LoaderCells::Narrow + LoaderCells::Wide> m_RasterTiles;  // what each cell holds
};

// The point around which tiles are loaded. It trails the camera, and stays where it last came to rest while
// the camera moves too fast to follow, so that tiles only passed over are not requested.
class LoadPoint {
 public:
  glm::vec3 Follow(const glm::vec3& camera);  // every frame
  void Shift(const glm::vec3& worldShift);    // the game centre has moved

 private:
  glm::vec3 m_LoadBasePositionNow{0}, m_LoadBasePositionPre{0};
};

}  // namespace tiles
