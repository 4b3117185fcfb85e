#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>

#include "engine/render/texture.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"
#include "field/world/tile_grid.h"
#include "tiles/boundary.h"
#include "tiles/tile_assignment.h"
#include "tiles/tile_cache.h"
#include "tiles/tile_data.h"

namespace masterdata {
class Database;
}

namespace field {

struct Map;
class MapLocationObserver;

// Runs the map: turns the camera's distance into a map level, decides which tiles are needed around the place
// looked at, fetches them, and hands them to the managers that show them.
class MapManager : public engine::Component, private tiles::LoaderCells {
 public:
  using Tile = std::shared_ptr<const tiles::TileData>;

  MapManager(const Map& map, const masterdata::Database& tables) : map_(map), tables_(tables) {}

  // How the tiles of a layer come and go; without it they aren't fetched. `load` fetches a tile and answers
  // with what shows it. An answer that nobody waits for any more is dropped.
  using Show = std::function<void()>;
  using Load = std::function<void(const glm::ivec3& tileCoord, std::function<void(Show)> answer)>;
  using Destroy = std::function<void(const glm::ivec3& tileCoord)>;
  void SetLayer(tiles::TileLayer layer, Load load, Destroy destroy) {
    layers_[layer] = {std::move(load), std::move(destroy)};
  }
  // A layer of blocks, whose tiles come through a cache.
  void SetBlockLayer(tiles::TileLayer layer,
                     std::function<void(const Tile& tile, const glm::ivec3& tileCoord)> create,
                     Destroy destroy);
  // The tiles of all such layers.
  engine::Event<const tiles::TileData&, const glm::ivec3&> onBlockTile;
  engine::Event<const glm::ivec3&> onBlockTileDestroyed;

  // The game centre is known: from the next frame on, tiles are loaded.
  void OnInitializeMapLocationObserver(MapLocationObserver& mapLocationObserver);

  // Every frame: whoever walks keeps painting, wherever the camera looks.
  void LoadAroundPlayer(const glm::vec3& position);

  const tiles::Boundary& japan() const { return japan_; }

  // 17 at a viewpoint distance of 400, one more for half of it.
  float displayMapLevel() const { return displayMapLevel_; }

  // Where a tile or a location lies in the world now: from afar the map itself shrinks and moves.
  TileRect RectOf(const glm::ivec3& tileCoord) const;
  glm::vec3 PlaceOf(const engine::GeoPoint& location) const;
  engine::GeoPoint LocationAt(const glm::vec3& place) const;

  // How the map and its tiles are scaled at the present level. What stands on it keeps a size on the screen.
  struct Scaling {
    int zoomBaseLevel = 17;
    float tileStep = 1, total = 1;
  };
  const Scaling& scaling() const { return scaling_; }
  static Scaling CalcTileScaling(float zoomLevel, bool percentMode);

  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnPause(bool paused) override;

 private:
  static constexpr int kPlayerCell = kCount, kCells = kPlayerCell + 4;

  void Setup(int cell, tiles::TileLayer layer, const glm::ivec3& tile) override;
  bool Teardown(int cell, tiles::TileLayer layer, const glm::ivec3& tile) override;
  void SetRasterLayer();
  float CalculateMapLevel() const;
  bool IsReady() const;

  const Map& map_;
  const masterdata::Database& tables_;
  tiles::Boundary japan_;
  tiles::TileAssignment assignment_{*this};
  tiles::LoadPoint loadPoint_;
  struct Layer {
    Load load;
    Destroy destroy;
  };
  std::map<tiles::TileLayer, Layer> layers_;
  std::map<tiles::TileLayer, tiles::TileCache<Tile>> caches_;
  tiles::TileCache<std::shared_ptr<engine::Texture>> textureCache_{64};
  // What each cell was last told to hold, and whether it is there: an answer counts only while it still fits.
  struct Held {
    glm::ivec3 tile{-1};
    bool applied = false;
  };
  std::array<std::map<tiles::TileLayer, Held>, kCells> cells_;
  bool isGpsEnabled_ = false;
  float displayMapLevel_ = 0;
  Scaling scaling_;
};

}  // namespace field
