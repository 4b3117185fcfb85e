#include "field/loading/map_manager.h"

#include <cmath>

#include "field/blocks/block_resource_manager.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/loading/tile_block_manager.h"
#include "field/world/map_location_observer.h"
#include "framework/objects/call.h"
#include "network/services/downloads.h"

namespace App::Field::Maps {

using Fwk::Core::WhileAlive;

void MapManager::OnStart() {
  MapLocationObserver::AddListenerOfReset(*this,
                                          [this](const glm::vec3& shift) { m_LoadPoint.Shift(shift); });
  if (auto* city = CityBlockManager::instance()) {
    SetLayer(TileLayer::CityBlocks,
             {[city](const Tile& tile, const auto& coord) { city->ApplyGeoTile(tile, coord); },
              [](const auto& coord) {
                if (auto* manager = CityBlockManager::instance()) manager->DestroyGeoTile(coord);
              }});
  }
  const auto* database = App::Data::Database::instance();
  if (database == nullptr || !setJapanBoundary) return;
  std::vector<Fwk::Core::Vector2d> outline;
  for (const auto& corner : database->blockJapanBoundaryDictionary())
    outline.push_back({corner.lat, corner.lng});
  if (const auto box = BoundaryBox(outline)) setJapanBoundary(*box);
}

void MapManager::OnInitializeMapLocationObserver(MapLocationObserver& mapLocationObserver) {
  if (m_IsGpsEnabled) return;
  m_Grid.SetCentre(mapLocationObserver.centerLocation());
  m_Assignment.Initialize(mapLocationObserver.centerLocation());
  m_IsGpsEnabled = true;
}

float MapManager::CalculateMapLevel() const {
  return 18 - std::log2(std::abs(CameraController::instance()->viewPointParam_AmountZ()) / 200);
}

void MapManager::OnUpdate() {
  const auto* resources = BlockResourceManager::instance();
  auto* rig = CameraController::instance();
  if (!m_IsGpsEnabled || resources == nullptr || !resources->ready() || rig == nullptr) return;
  const float level = CalculateMapLevel();
  if (level != std::exchange(m_DisplayMapLevel, level)) {
    onMapLevelChanged.Raise(level);  // may switch the camera's mode, on which the scaling hangs
    const auto* camera = General::MainCamera::instance();
    m_Scaling = CalcTileScaling(level, camera != nullptr && camera->IsMode(General::MainCamera::Percent));
    rig->SetMapScale(m_Scaling.total);
  }
  const auto location = Convert::WorldPositionToLocation(MapLocationObserver::instance()->centerLocation(),
                                                         m_LoadPoint.Follow(rig->root().position()));
  m_Assignment.Update(location, static_cast<int>(std::floor(level)), false);
}

void MapManager::OnPause(bool paused) {
  if (!paused) return;
  for (auto& [layer, cache] : m_Caches) cache.RemoveUnusedExist();
  m_TextureCache.RemoveUnusedExist();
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
  if (zoomLevel > 16) {
    s.name = zoomLevel > 18 ? .25f : std::exp2(16 - zoomLevel);
  } else if (zoomLevel <= 15) {
    s.ui = zoomLevel > 14   ? std::exp2(zoomLevel - 15)
           : zoomLevel > 10 ? std::exp2(zoomLevel - 11) * .5f
           : zoomLevel > 8  ? std::exp2(zoomLevel - 9)
                            : std::exp2(zoomLevel - 4) * .25f;
  }
  return s;
}

TileRect MapManager::RasterRectOf(const glm::ivec3& tileCoord) const {
  TileRect rect = m_Grid.RectOf(tileCoord, std::min(m_Scaling.zoomBaseLevel, 16), m_Scaling.tileStep);
  if (const auto* rig = CameraController::instance()) {
    const glm::vec3 shift = rig->rootRelativePosition() * m_Scaling.total;
    rect.min -= glm::vec2(shift.x, shift.z);
  }
  return rect;
}

// ---- Loader cells

void MapManager::Setup(int cell, TileLayer layer, const glm::ivec3& tile) {
  m_Cells[cell][layer] = {tile, false};
  if (layer == TileLayer::Raster) return SetupRaster(cell, tile);
  if (!m_Layers.contains(layer)) return;
  if (const Tile cached = m_Caches[layer].Find(tile)) return Apply(cell, layer, tile, cached);
  std::make_shared<Network::Service::GeomapBlock>()->Request(
      tile.z, tile.x, tile.y,
      WhileAlive(*this, [=, this](const Tile& data) { Apply(cell, layer, tile, data); }));
}

void MapManager::Apply(int cell, TileLayer layer, const glm::ivec3& tile, const Tile& data) {
  Held& held = m_Cells[cell][layer];
  if (held.tile != tile || held.applied || data == nullptr) return;
  held.applied = true;
  m_Layers[layer].create(data, tile);
  m_Caches[layer].Cache(tile, data);
}

void MapManager::SetupRaster(int cell, const glm::ivec3& tile) {
  const auto apply = [=, this](std::shared_ptr<engine::Texture> texture) {
    auto* tiles = TileBlockManager::instance();
    Held& held = m_Cells[cell][TileLayer::Raster];
    if (held.tile != tile || held.applied || texture == nullptr || tiles == nullptr) return;
    held.applied = true;
    tiles->Create(tile, texture);
    m_TextureCache.Cache(tile, std::move(texture), true);
  };
  if (auto cached = m_TextureCache.Find(tile)) return apply(std::move(cached));
  std::make_shared<Network::Service::RasterImage>()->Request(tile.z, tile.x, tile.y,
                                                             WhileAlive(*this, apply));
}

bool MapManager::Teardown(int cell, TileLayer layer, const glm::ivec3& tile) {
  Held& held = m_Cells[cell][layer];
  const glm::ivec3 shown = held.tile;
  if (!std::exchange(held, {}).applied) return false;
  if (layer == TileLayer::Raster) {
    auto* tiles = TileBlockManager::instance();
    m_TextureCache.SetUnuse(CalcTileID(shown));
    return tiles != nullptr && tiles->Destroy(shown);
  }
  m_Layers[layer].destroy(tile);
  return false;
}

}  // namespace App::Field::Maps
