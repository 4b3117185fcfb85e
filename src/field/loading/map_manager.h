#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>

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

  // Sets how the tiles of a layer are loaded and removed. Layers without this aren't fetched. `load` fetches
  // a tile, and passes a function that shows it to `answer`. That function isn't called if the tile is no
  // longer needed.
  using Show = std::function<void()>;
  using Load = std::function<void(const glm::ivec3& tileCoord, std::function<void(Show)> answer)>;
  using Destroy = std::function<void(const glm::ivec3& tileCoord)>;
  void SetLayer(tiles::TileLayer layer, Load load, Destroy destroy) {
    layers_[layer] = {std::move(load), std::move(destroy)};
  }
  // Sets how the tiles of a layer of blocks are shown and removed. These tiles are cached.
  void SetBlockLayer(tiles::TileLayer layer,
                     std::function<void(const Tile& tile, const glm::ivec3& tileCoord)> create,
                     Destroy destroy);
  // Fetches a tile of city blocks, without showing it. `answer` gets null if there is no such tile.
  void Fetch(const glm::ivec3& tileCoord, std::function<void(const Tile& tile)> answer);
  // Raised for the tiles of all layers of blocks.
  engine::Event<const tiles::TileData&, const glm::ivec3&> onBlockTile;
  engine::Event<const glm::ivec3&> onBlockTileDestroyed;

  // Starts loading tiles in the next frame. Called as soon as the game centre, the origin of the world, is
  // known.
  void OnInitializeMapLocationObserver(MapLocationObserver& mapLocationObserver);

  // Loads the blocks around the player, who keeps painting while the camera looks elsewhere. Called every
  // frame.
  void LoadAroundPlayer(const glm::vec3& position);

  // Shows the street at a place, however far away the map is, until called without a place. For close-ups.
  void ShowStreet(std::optional<engine::GeoPoint> place);

  const tiles::Boundary& japan() const { return japan_; }

  // Returns the map level: 17 at a camera distance of 400, and one more each time the distance halves.
  float displayMapLevel() const { return displayMapLevel_; }

  // Convert tiles and locations to their current places in the world, and back. While regions are shown, the
  // map itself shrinks and moves.
  TileRect RectOf(const glm::ivec3& tileCoord) const;
  glm::vec3 PlaceOf(const engine::GeoPoint& location) const;
  engine::GeoPoint LocationAt(const glm::vec3& place) const;

  // The scales of the map and its tiles at the current map level. While regions are shown, the map shrinks
  // instead of the camera moving away, so that things on it keep their size on the screen.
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
  void Fetch(tiles::TileLayer layer, const glm::ivec3& tileCoord,
             std::function<void(const Tile& tile)> answer);
  void SetRasterLayer();
  float CalculateDistance() const;  // of the camera
  float CalculateMapLevel() const;
  void SetLevel(float level);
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
  // The tile that a loader cell was last told to hold, and whether it is shown. An answer for any other tile
  // is dropped.
  struct Held {
    glm::ivec3 tile{-1};
    bool applied = false;
  };
  std::array<std::map<tiles::TileLayer, Held>, kCells> cells_;
  bool isGpsEnabled_ = false;
  std::optional<engine::GeoPoint> street_;
  float displayMapLevel_ = 0;
  Scaling scaling_;
};

}  // namespace field
