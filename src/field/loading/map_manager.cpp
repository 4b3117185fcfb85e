#include "field/loading/map_manager.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/trigonometric.hpp>

#include "engine/render/screen.h"
#include "engine/services/services.h"
#include "field/blocks/block_resource_manager.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/city/city_block_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/location/gps_manager.h"
#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "masterdata/tables/blocks.h"
#include "network/services/downloads.h"

namespace field {

using framework::WhileAlive;

namespace {

constexpr engine::GeoPoint kPlaceWithin{35.552172, 139.774492};  // the place where players abroad play
constexpr float kCloseUp = 100;  // distance of the camera from a street that a screen shows from nearby
constexpr float kCoarsest = 4;   // map level; still coarser pictures would blur the coasts

float LevelFrom(float distance) { return 18 - std::log2(distance / 200); }

}  // namespace

void MapManager::OnCreate() {
  SetRasterLayer();
  SetBlockLayer(
      tiles::TileLayer::CityBlocks,
      [this](const Tile& tile, const glm::ivec3& coord) {
        if (map_.city) map_.city->ApplyGeoTile(tile, coord);
      },
      [this](const glm::ivec3& coord) {
        if (map_.city) map_.city->DestroyGeoTile(coord);
      });
}

void MapManager::OnStart() {
  MapLocationObserver& centre = *map_.centre;
  centre.onInitialized.Add(*this, [this](auto& known) { OnInitializeMapLocationObserver(known); });
  if (centre.isInitialized()) OnInitializeMapLocationObserver(centre);
  centre.AddListenerOfReset(*this, [this](const glm::vec3& shift) { loadPoint_.Shift(shift); });
  std::vector<engine::GeoPoint> outline;
  for (const auto& corner : tables_.blockJapanBoundaryDictionary())
    outline.push_back({corner.lat, corner.lng});
  japan_ = tiles::Boundary(std::move(outline));
  auto* gps = framework::GPSManager::instance();
  if (gps == nullptr || !japan_.box()) return;
  const auto reaches = [japan = japan_](const engine::GeoPoint& place) { return japan.Reaches(place); };
  const auto isLand = [japan = japan_](const engine::GeoPoint& place) { return japan.Contains(place); };
  engine::Services::Current().location->SetArea({reaches, isLand, kPlaceWithin});
  gps->SetPlayingArea({reaches, kPlaceWithin});
}

void MapManager::OnInitializeMapLocationObserver(MapLocationObserver& mapLocationObserver) {
  if (isGpsEnabled_) return;
  assignment_.Initialize(mapLocationObserver.centerLocation());
  isGpsEnabled_ = true;
}

float MapManager::CalculateDistance() const {
  return street_ ? kCloseUp : std::abs(map_.rig->zoom().amountZ());
}
float MapManager::CalculateMapLevel() const { return LevelFrom(CalculateDistance()); }

bool MapManager::IsReady() const {
  const auto* resources = BlockResourceManager::instance();
  return isGpsEnabled_ && resources != nullptr && resources->ready();
}

void MapManager::SetLevel(float level) {
  if (level == std::exchange(displayMapLevel_, level)) return;
  map_.levels->OnMapLevelChanged(level);  // may switch the camera's mode, which the scaling depends on
  scaling_ = CalcTileScaling(level, map_.mainCamera && map_.mainCamera->IsMode(MainCamera::Percent));
  map_.rig->SetMapScale(scaling_.total);
}

void MapManager::ShowStreet(std::optional<engine::GeoPoint> place) {
  street_ = place;
  if (map_.rig) SetLevel(CalculateMapLevel());
}

void MapManager::OnUpdate() {
  auto* rig = map_.rig.get();
  if (!IsReady() || rig == nullptr) return;
  // Stops the map level for one frame at the limit between the flat map and the street, because a picture of
  // the old view fades over the change.
  constexpr float kFlat = 18, kStreet = 18.0001f;
  float level = CalculateMapLevel();
  if (displayMapLevel_ < kFlat) level = std::min(level, kFlat);
  if (displayMapLevel_ > kStreet) level = std::max(level, kStreet);
  SetLevel(level);
  constexpr float kCalm = .25f;  // share of half the picture; the map fills while the camera moves calmly
  const glm::vec2 picture = engine::Screen::size();
  const glm::vec2 half = GroundSeenFrom(CalculateDistance(), picture.x / picture.y) / 2.f;
  const auto location = street_.value_or(tiles::Convert::WorldPositionToLocation(
      map_.centre->centerLocation(),
      loadPoint_.Follow(rig->root().position() + rig->target().rootRelativePosition(),
                        std::max(tiles::LoadPoint::kReach, kCalm * half.y))));
  assignment_.SetReach(SizeTurned(half, rig->turning().GetPivotAngle().y));
  assignment_.SetGoal(LevelFrom(std::abs(rig->zoom().idealAmountZ())));
  assignment_.Update(location, std::max(kCoarsest, level), false);
}

void MapManager::LoadAroundPlayer(const glm::vec3& position) {
  if (!IsReady()) return;
  const auto location = tiles::Convert::WorldPositionToLocation(map_.centre->centerLocation(), position);
  for (const glm::ivec3& tile : tiles::NearestTiles(location, tiles::kCityBlocksZoom)) {
    const int cell = kPlayerCell + tile.x % 2 * 2 + tile.y % 2;
    if (cells_[cell][tiles::TileLayer::CityBlocks].tile == tile) continue;
    // Skips tiles that are already being loaded for the camera.
    const bool isComing = std::any_of(cells_.begin(), cells_.begin() + kPlayerCell, [&](auto& layers) {
      const Held& held = layers[tiles::TileLayer::CityBlocks];
      return held.tile == tile && !held.applied;
    });
    if (isComing) continue;
    Teardown(cell, tiles::TileLayer::CityBlocks, tile);
    Setup(cell, tiles::TileLayer::CityBlocks, tile);
  }
}

void MapManager::OnPause(bool paused) {
  if (!paused) return;
  for (auto& [layer, cache] : caches_) cache.RemoveUnused();
  textureCache_.RemoveUnused();
}

MapManager::Scaling MapManager::CalcTileScaling(float zoomLevel, bool percentMode) {
  Scaling s;
  s.zoomBaseLevel = static_cast<int>(std::floor(zoomLevel + 1));
  if (percentMode) {
    const float half = std::floor(zoomLevel * .5f);
    s.tileStep = std::pow(4.f, std::clamp(zoomLevel * .5f - half, 0.f, 1.f)) * .5f;
    s.zoomBaseLevel = static_cast<int>(2 * half) + 1;
    s.total = std::min(1.f, std::exp2(zoomLevel - 16));
  }
  return s;
}

TileRect MapManager::RectOf(const glm::ivec3& tileCoord) const {
  TileRect rect =
      map_.centre->grid().RectOf(tileCoord, std::min(scaling_.zoomBaseLevel, 16), scaling_.tileStep);
  if (const auto* rig = map_.rig.get()) {
    const glm::vec3 shift = rig->target().rootRelativePosition() * scaling_.total;
    rect.min -= glm::vec2(shift.x, shift.z);
  }
  return rect;
}

glm::vec3 MapManager::PlaceOf(const engine::GeoPoint& location) const {
  const auto& centre = map_.centre->centerLocation();
  return PlaceOfMap(map_) * glm::vec4(tiles::Convert::CalculateWorldPosition(centre, location), 1);
}

engine::GeoPoint MapManager::LocationAt(const glm::vec3& place) const {
  const auto& centre = map_.centre->centerLocation();
  return tiles::Convert::WorldPositionToLocation(
      centre, glm::vec3(glm::inverse(PlaceOfMap(map_)) * glm::vec4(place, 1)));
}

// ---- Layers

void MapManager::SetBlockLayer(tiles::TileLayer layer,
                               std::function<void(const Tile& tile, const glm::ivec3& tileCoord)> create,
                               Destroy destroy) {
  const auto load = [this, layer, create = std::move(create)](const glm::ivec3& coord, auto answer) {
    const auto show = [=, this](const Tile& tile) {
      if (tile == nullptr) return;  // there is no such tile
      answer([=, this] {
        create(tile, coord);
        onBlockTile.Raise(*tile, coord);
        caches_[layer].Cache(coord, tile);
      });
    };
    Fetch(layer, coord, show);
  };
  SetLayer(layer, load, [this, destroy = std::move(destroy)](const glm::ivec3& coord) {
    destroy(coord);
    onBlockTileDestroyed.Raise(coord);
  });
}

void MapManager::Fetch(const glm::ivec3& coord, std::function<void(const Tile& tile)> answer) {
  Fetch(tiles::TileLayer::CityBlocks, coord, std::move(answer));
}

void MapManager::Fetch(tiles::TileLayer layer, const glm::ivec3& coord,
                       std::function<void(const Tile& tile)> answer) {
  if (const Tile cached = caches_[layer].Find(coord)) return answer(cached);
  std::make_shared<network::services::GeomapBlock>()->Request(coord.z, coord.x, coord.y,
                                                              WhileAlive(*this, std::move(answer)));
}

void MapManager::SetRasterLayer() {
  const auto load = [this](const glm::ivec3& coord, auto answer) {
    const auto show = [=, this](const std::shared_ptr<engine::Texture>& texture) {
      auto* tiles = map_.drawnMap.get();
      if (texture == nullptr || tiles == nullptr) return;
      answer([=, this] {
        tiles->Create(coord, texture);
        textureCache_.Cache(coord, texture, true);
      });
    };
    if (const auto cached = textureCache_.Find(coord)) return show(cached);
    std::make_shared<network::services::RasterImage>()->Request(coord.z, coord.x, coord.y,
                                                                WhileAlive(*this, show));
  };
  const auto destroy = [this](const glm::ivec3& coord) {
    textureCache_.GiveBack(tiles::CalcTileID(coord));
    if (map_.drawnMap) map_.drawnMap->Destroy(coord);
  };
  SetLayer(tiles::TileLayer::Raster, load, destroy);
}

// ---- Loader cells

void MapManager::Setup(int cell, tiles::TileLayer layer, const glm::ivec3& tile) {
  cells_[cell][layer] = {tile, false};
  const auto how = layers_.find(layer);
  if (how == layers_.end()) return;
  how->second.load(tile, [=, this](const Show& show) {
    Held& held = cells_[cell][layer];
    if (held.tile != tile || std::exchange(held.applied, true)) return;
    show();
  });
}

bool MapManager::Teardown(int cell, tiles::TileLayer layer, const glm::ivec3&) {
  const Held held = std::exchange(cells_[cell][layer], {});
  if (held.applied) layers_[layer].destroy(held.tile);
  return held.tile.z >= 0;  // true also for a tile that was still being loaded
}

}  // namespace field
