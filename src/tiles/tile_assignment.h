#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "engine/geo/geo_point.h"

namespace tiles {

enum class TileLayer { CityBlocks, MyTiles, Sections, Municipalities, Prefectures, Countries, Raster };

inline constexpr float kCityBlocksFrom = 13.5f;  // lowest map level that shows city blocks

// A vector layer: the zoom of its tiles, and the map level from which they are loaded. A layer that
// `comesWhole` loads everything that its farthest picture shows, even at street level, because the player may
// zoom out quickly.
struct VectorLayer {
  TileLayer layer;
  int zoom;
  float levelMin;
  bool comesWhole = false;
};

inline constexpr std::array<VectorLayer, 6> kVectorLayers{{
    {TileLayer::CityBlocks, 15, kCityBlocksFrom},
    {TileLayer::MyTiles, 14, 15},
    {TileLayer::Sections, 13, 14},
    {TileLayer::Municipalities, 10, 10, true},
    {TileLayer::Prefectures, 8, 8, true},
    {TileLayer::Countries, 6, 3, true},
}};

inline constexpr int kCityBlocksZoom = kVectorLayers[0].zoom, kNotesZoom = kVectorLayers[1].zoom;

// Returns the 2 × 2 tiles nearest to a location.
std::vector<glm::ivec3> NearestTiles(const engine::GeoPoint& location, int zoom);

// Returns the tiles that a picture around a location shows, from the centre outwards, but at least `least` ×
// `least` tiles. `reach` is how far the picture extends to the sides and to the top and bottom, in world
// units.
std::vector<glm::ivec3> TilesInSight(const engine::GeoPoint& location, int zoom, const glm::vec2& reach,
                                     int least = 2);

// The loader cells that the assignment fills, identified by number. Each holds one tile of each layer. The
// raster layer uses the narrow cells, and after them the wide ones; every other layer uses cells from 0 on.
// Tearing down a missing tile does nothing. A tile that is torn down while it is loading never arrives.
class LoaderCells {
 public:
  static constexpr int kSide = 8;  // tiles along a side of the largest window
  static constexpr int kNarrow = 2 * 2 * 3;
  static constexpr int kWide = kSide * kSide * 2;
  static constexpr int kCount = kNarrow + kWide;

  virtual void Setup(int cell, TileLayer layer, const glm::ivec3& tile) = 0;
  // Returns whether a raster tile was destroyed.
  virtual bool Teardown(int cell, TileLayer layer, const glm::ivec3& tile) = 0;

 protected:
  ~LoaderCells() = default;
};

// Decides which tile each loader cell holds, from a location and the map level. All layers fill the picture.
// Raster images come in two zooms, so that the coarser ones are visible until the finer ones arrive; near the
// ground, where the picture is small, they come in three. Owned by the map manager.
class TileAssignment {
 public:
  explicit TileAssignment(LoaderCells& cells) : cells_(cells) {}

  // Requests the raster images of the narrow cells, once the location is known.
  void Initialize(const engine::GeoPoint& location);

  // Sets how far the picture extends around the location, as in TilesInSight. Takes effect with the next
  // update.
  void SetReach(const glm::vec2& reach) { reach_ = reach; }
  // Sets the map level that the camera is moving to. Layers that it will reach soon are loaded on the way,
  // and those that it has just left stay loaded, because the player often comes back.
  void SetGoal(float level) { goal_ = level; }
  // To be called every frame. `reset` requests all raster images again. Returns whether a raster tile was
  // destroyed.
  bool Update(const engine::GeoPoint& location, float level, bool reset);

 private:
  // Makes a layer hold exactly the `wanted` tiles. Returns whether a raster tile was destroyed.
  bool Hold(TileLayer layer, std::vector<glm::ivec3>& held, std::vector<glm::ivec3> wanted,
            int (*cellOf)(const glm::ivec3& tile));
  std::vector<glm::ivec3> RasterTiles(const engine::GeoPoint& location, int mapLevel) const;

  LoaderCells& cells_;
  glm::vec2 reach_{0};
  float goal_ = 0;
  std::array<std::vector<glm::ivec3>, kVectorLayers.size()> vectorTiles_;  // by layer in kVectorLayers
  std::vector<glm::ivec3> rasterTiles_;
  bool isWide_ = false;  // whether the raster tiles are in the wide cells
};

// The point around which tiles are loaded. It trails the camera. While the camera moves too fast to follow
// within `reach`, the point stays where it is, so that tiles that are only passed over aren't requested.
class LoadPoint {
 public:
  static constexpr float kReach = 100;  // metres, for the view of a street
  // Returns the moved point. Call this in every frame.
  glm::vec3 Follow(const glm::vec3& camera, float reach = kReach);
  void Shift(const glm::vec3& worldShift);  // call this when the game centre has moved

 private:
  glm::vec3 point_{0}, trail_{0};
};

}  // namespace tiles
