#include "field/city/city_block_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "field/city/city_block_builders.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_taps.h"
#include "field/city/city_block_visits.h"
#include "field/city/tile_lattice.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/connection/connection_manager.h"
#include "state/game/game.h"
#include "tiles/constants.h"
#include "tiles/convert.h"
#include "tiles/tile_assignment.h"

namespace field {

namespace {

// Returns the pool's key for a block's builder in one tile.
std::string BuilderKey(const std::string& uniqId, const glm::ivec3& tileCoord) {
  return fmt::format("{}({}, {}, {})", uniqId, tileCoord.x, tileCoord.y, tileCoord.z);
}

float TileWidth(int zoom) {
  return std::ldexp(tiles::Constants::GameBaseSize, tiles::Constants::ZoomLevel - zoom);
}

}  // namespace

CityBlockManager::CityBlockManager(const Map& map, state::Game& game)
    : map_(map),
      game_(game),
      selection_(std::make_unique<CityBlockSelection>(*this, game.work)),
      states_(std::make_unique<CityBlockStates>(*this, *selection_, game)),
      replies_(std::make_unique<CityBlockReplies>(*this, *selection_, *states_, game.work)),
      visits_(std::make_unique<CityBlockVisits>(*this, *selection_, *states_, *replies_, game.work)),
      taps_(std::make_unique<CityBlockTaps>(*this, *states_, *replies_, game.work)) {}

CityBlockManager::~CityBlockManager() = default;

bool CityBlockManager::isGameOn() {
  using framework::ConnectionManager;
  return ConnectionManager::session() != ConnectionManager::Session::None;
}

void CityBlockManager::OnCreate() { builders_ = object().Add<CityBlockBuilders>(map_, game_.tables); }

void CityBlockManager::OnDestroy() {
  blocks_.clear();
  tiles_.clear();
}

void CityBlockManager::OnStart() {
  map_.centre->AddListenerOfReset(*this, [this](const glm::vec3&) { OnResetPosition(); });
}

void CityBlockManager::OnUpdate() {
  if (!isGameOn()) return;
  states_->Update();
  visits_->Update();
  selection_->Update();
  UpdateRenderer(engine::Engine::Current().clock().delta);
}

void CityBlockManager::OnResetPosition() {
  const TileGrid& grid = map_.centre->grid();
  for (auto& [coord, tile] : tiles_) tile.lattice->parent().SetPosition(grid.CentreOf(coord));
  ForEachBlock([](CityBlock& block) { block.ForcePositionUpdate(); });
}

// ---- Tiles

void CityBlockManager::ApplyGeoTile(const std::shared_ptr<const tiles::TileData>& response,
                                    const glm::ivec3& tileCoord) {
  if (response == nullptr) return;
  const auto [entry, isNew] = tiles_.try_emplace(tileCoord);
  Tile& tile = entry->second;
  if (!isNew) {
    ++tile.holders;
    return;
  }
  engine::Object& parent = engine::Object::Create("Tile", &object());
  parent.SetPosition(map_.centre->grid().CentreOf(tileCoord));
  parent.SetActive(blocksVisible_);
  tile.lattice = std::make_unique<TileLattice>(parent, TileWidth(tileCoord.z));

  const auto things = std::make_shared<std::vector<glm::vec3>>();
  const auto add = [&, centre = map_.centre->centerLocation()](const engine::GeoPoint& place) {
    things->push_back(tiles::Convert::CalculateWorldPosition(centre, place) - parent.position());
  };
  for (const tiles::Place& place : response->places) add(place.point);
  for (const tiles::Spot& spot : response->spots) add(spot.coord);
  tile.things = things;

  const int batchLimit = static_cast<int>(response->blocks.size()) / 2 + 1;
  for (const tiles::TileBlock& tileBlock : response->blocks) {
    const std::string& id = tileBlock.block_id;
    Loaded& loaded = blocks_[id];
    if (loaded.block == nullptr) {
      loaded.block = MakeBlock(tileBlock);
      states_->ReadNew(*loaded.block, batchLimit);
    }
    if (loaded.block->HasBuilder(tileCoord)) continue;  // the tile lists the block twice
    tile.ids.push_back(id);
    ++loaded.tileCount;
    loaded.batchLimit = loaded.batchLimit == 0 ? batchLimit : std::min(loaded.batchLimit, batchLimit);
    // The pointer keeps the tile's data alive for the builder, even if the tile itself is removed.
    AddBuilder(*loaded.block, {response, &tileBlock}, tileCoord, tile);
  }
  onTileApplied.Raise(*response, tileCoord);
}

std::unique_ptr<CityBlock> CityBlockManager::MakeBlock(const tiles::TileBlock& tileBlock) {
  auto block = std::make_unique<CityBlock>(map_, tileBlock);
  block->onPointerClick = [this](const auto& uniqId, const auto& at) { onPointerClick.Raise(uniqId, at); };
  block->onPointerLongClick = [this](const auto& uniqId, const auto& at) {
    onPointerLongClick.Raise(uniqId, at);
  };
  block->SetRemoteModeParameters(selection_->remoteMode());
  return block;
}

void CityBlockManager::AddBuilder(CityBlock& block, std::shared_ptr<const tiles::TileBlock> tileBlock,
                                  const glm::ivec3& tileCoord, Tile& tile) {
  const auto [builder, uninitialized] = builders_->CreateIfNotExist(BuilderKey(block.uniqId(), tileCoord));
  block.AddBuilder(tileCoord, builder);
  builder.object().SetParent(&tile.lattice->parent());
  if (uninitialized || !builder.ready()) {
    builder.Initialize(std::move(tileBlock), tile.things, tile.lattice->width(), tileCoord,
                       [this, &block](CityBlockBuilder& built) { OnBuilded(block, built); });
  } else {
    OnBuilded(block, builder);
  }
}

// Prepares a builder whose meshes have just been built. `block` is still alive, because a block's builders
// are released before it is destroyed.
void CityBlockManager::OnBuilded(CityBlock& block, CityBlockBuilder& builder) {
  builder.SetEnvironmentParameters(environment_.ground);
  builder.SetRemoteModeParameters(selection_->remoteMode());
  builder.SetVisibleOfZoomLevel(propVisible_);
  builder.SetVisibleInCloseUp(!invisible_.contains(block.uniqId()));
  block.SetUpBuilder(builder);
  const auto tile = tiles_.find(builder.tileCoordAndZoom());
  if (tile == tiles_.end()) return;
  tile->second.lattice->Add(block, builder.plan()->minVertex, builder.plan()->maxVertex);
  ++tile->second.builtCount;
}

void CityBlockManager::ReleaseBuilder(CityBlock& block, const glm::ivec3& tileCoord) {
  const auto builder = block.RemoveBuilder(tileCoord);
  if (!builder) return;
  builder->collider().RemoveEventListeners();
  builder->object().SetParent(&object());
  builders_->Release(BuilderKey(block.uniqId(), tileCoord));
}

void CityBlockManager::DestroyGeoTile(const glm::ivec3& tileCoord) {
  const auto found = tiles_.find(tileCoord);
  if (found == tiles_.end() || --found->second.holders > 0) return;
  for (const std::string& id : found->second.ids) {
    const auto loaded = blocks_.find(id);
    ReleaseBuilder(*loaded->second.block, tileCoord);
    if (--loaded->second.tileCount > 0) continue;
    selection_->SetMarked(*loaded->second.block, false);
    blocks_.erase(loaded);
  }
  engine::Destroy(found->second.lattice->parent());
  tiles_.erase(found);
  onTileDestroyed.Raise(tileCoord);
}

// ---- Blocks

CityBlock* CityBlockManager::GetBlock(const std::string& uniqId) const {
  const auto found = blocks_.find(uniqId);
  return found != blocks_.end() ? found->second.block.get() : nullptr;
}

const std::vector<CityBlock*>& CityBlockManager::BlocksNear(const glm::vec3& position, float radius) {
  near_.clear();
  for (const auto& [coord, tile] : tiles_) tile.lattice->Collect(position, radius, near_);
  std::ranges::sort(near_);
  near_.erase(std::unique(near_.begin(), near_.end()), near_.end());
  return near_;
}

int CityBlockManager::GetBatchLimit(const std::string& uniqId) const {
  const auto found = blocks_.find(uniqId);
  return found != blocks_.end() ? found->second.batchLimit : 0;
}

bool CityBlockManager::IsComplete(const glm::vec3& position, float radius) const {
  const MapLocationObserver& observer = *map_.centre;
  const auto location = tiles::Convert::WorldPositionToLocation(observer.centerLocation(), position);
  const auto isComplete = [&](const glm::ivec3& coord) {
    const auto tile = tiles_.find(coord);
    return tile != tiles_.end() && tile->second.builtCount == tile->second.ids.size();
  };
  return std::ranges::all_of(
      tiles::NearestTiles(location, tiles::kCityBlocksZoom), [&](const glm::ivec3& coord) {
        const TileRect rect = observer.grid().RectOf(coord);
        const glm::vec2 away = glm::abs(glm::vec2(position.x, position.z) - rect.centre());
        return std::max(away.x, away.y) > rect.width / 2 + radius || isComplete(coord);
      });
}

void CityBlockManager::DestroyUnused() { builders_->DestroyUnused(); }

}  // namespace field
