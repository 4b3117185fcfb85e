#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/geo/geo_point.h"

namespace tiles {

enum class TileLayer { CityBlocks, MyTiles, Sections, Municipalities, Prefectures, Countries, Raster };

// One vector layer: the zoom of its tiles, and the map level from which on they are held. Some come whole:
// with all that their farthest picture shows, and already in the street, as one may rush out from there.
struct VectorLayer {
  TileLayer layer;
  int zoom;
  int levelMin;
  bool comesWhole = false;
};

inline constexpr std::array<VectorLayer, 6> kVectorLayers{{
    {TileLayer::CityBlocks, 15, 14},
    {TileLayer::MyTiles, 14, 15},
    {TileLayer::Sections, 13, 14},
    {TileLayer::Municipalities, 10, 10, true},
    {TileLayer::Prefectures, 8, 8, true},
    {TileLayer::Countries, 6, 3, true},
}};

inline constexpr int kCityBlocksZoom = kVectorLayers[0].zoom, kNotesZoom = kVectorLayers[1].zoom;

// The 2 × 2 tiles nearest to a location.
std::vector<glm::ivec3> NearestTiles(const engine::GeoPoint& location, int zoom);

// The tiles that a picture around a location touches, from its middle outwards, but `least` × `least` of them
// at least. `reach`: what it shows to the sides and to the top and bottom, in units of the world.
std::vector<glm::ivec3> TilesInSight(const engine::GeoPoint& location, int zoom, const glm::vec2& reach,
                                     int least = 2);

// The loader cells that the assignment fills, by number. Each holds one tile of each layer: the raster layer
// uses the narrow ones and then the wide ones, the others begin anew. Tearing down what is not there does
// nothing, and what was on its way to a cell then never comes.
class LoaderCells {
 public:
  static constexpr int kSide = 8;  // of the largest window
  static constexpr int kNarrow = 2 * 2 * 3;
  static constexpr int kWide = kSide * kSide * 2;
  static constexpr int kCount = kNarrow + kWide;

  virtual void Setup(int cell, TileLayer layer, const glm::ivec3& tile) = 0;
  // Whether a raster tile was destroyed.
  virtual bool Teardown(int cell, TileLayer layer, const glm::ivec3& tile) = 0;

 protected:
  ~LoaderCells() = default;
};

// Decides which tile each loader cell holds, from a location and the map level. All layers fill the picture.
// There are raster images of two zooms, so that the coarser ones show until the finer ones are there; near
// the ground, where the picture is small, of three. Owned by the map manager.
class TileAssignment {
 public:
  explicit TileAssignment(LoaderCells& cells) : cells_(cells) {}

  // Requests the raster images of the narrow cells, once the location is known.
  void Initialize(const engine::GeoPoint& location);

  // What the picture shows around the location, as in TilesInSight; from the next update on.
  void SetReach(const glm::vec2& reach) { reach_ = reach; }
  // Every frame. A reset requests all raster images anew. Whether a raster tile was destroyed.
  bool Update(const engine::GeoPoint& location, float level, bool reset);

 private:
  // Has a layer hold these tiles from now on, and no others. Whether a raster tile was destroyed.
  bool Hold(TileLayer layer, std::vector<glm::ivec3>& held, std::vector<glm::ivec3> wanted,
            int (*cellOf)(const glm::ivec3& tile));
  std::vector<glm::ivec3> RasterTiles(const engine::GeoPoint& location, int mapLevel) const;

  LoaderCells& cells_;
  glm::vec2 reach_{0};
  std::array<std::vector<glm::ivec3>, kVectorLayers.size()> vectorTiles_;  // what each layer holds
  std::vector<glm::ivec3> rasterTiles_;
  bool isWide_ = false;  // they are in the wide cells
};

// The point around which tiles are loaded. It trails the camera, and stays where it last came to rest while
// the camera moves too fast to follow, so that tiles only passed over are not requested.
class LoadPoint {
 public:
  glm::vec3 Follow(const glm::vec3& camera);  // every frame
  void Shift(const glm::vec3& worldShift);    // the game centre has moved

 private:
  glm::vec3 point_{0}, trail_{0};
};

}  // namespace tiles
