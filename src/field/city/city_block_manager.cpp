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

// The pool's key of a block's builder in one tile.
std::string BuilderKey(const std::string& uniqId, const glm::ivec3& tileCoord) {
  return fmt::format("{}({}, {}, {})", uniqId, tileCoord.x, tileCoord.y, tileCoord.z);
}

float TileWidth(int zoom) {
  return std::ldexp(tiles::Constants::GameBaseSize, tiles::Constants::ZoomLevel - zoom);
}

}  // namespace

CityBlockManager::CityBlockManager(const Map& map, state::Game& game)
    : m_Map(map),
      m_Game(game),
      m_Selection(std::make_unique<CityBlockSelection>(*this, game.work)),
      m_States(std::make_unique<CityBlockStates>(*this, *m_Selection, game)),
      m_Replies(std::make_unique<CityBlockReplies>(*this, *m_Selection, *m_States, game.work)),
      m_Visits(std::make_unique<CityBlockVisits>(*this, *m_Selection, *m_States, *m_Replies, game.work)),
      m_Taps(std::make_unique<CityBlockTaps>(*this, *m_States, *m_Replies, game.work)) {}

CityBlockManager::~CityBlockManager() = default;

bool CityBlockManager::isGameOn() {
  using framework::ConnectionManager;
  return ConnectionManager::session() != ConnectionManager::Session::None;
}

void CityBlockManager::OnCreate() { m_Builders = object().Add<CityBlockBuilders>(m_Map, m_Game.tables); }

void CityBlockManager::OnDestroy() {
  m_WorkDictionary.clear();
  m_Tiles.clear();
}

void CityBlockManager::OnStart() {
  m_Map.centre->AddListenerOfReset(*this, [this](const glm::vec3&) { OnResetPosition(); });
}

void CityBlockManager::OnUpdate() {
  if (!isGameOn()) return;
  m_States->Update();
  m_Visits->Update();
  m_Selection->Update();
  UpdateRenderer(engine::Engine::Current().clock().delta);
}

void CityBlockManager::OnResetPosition() {
  const TileGrid& grid = m_Map.centre->grid();
  for (auto& [coord, tile] : m_Tiles) tile.lattice->parent().SetPosition(grid.CentreOf(coord));
  ForEachBlock([](CityBlock& block) { block.ForcePositionUpdate(); });
}

// ---- Tiles

void CityBlockManager::ApplyGeoTile(const std::shared_ptr<const tiles::TileData>& response,
                                    const glm::ivec3& tileCoord) {
  if (response == nullptr) return;
  const auto [entry, isNew] = m_Tiles.try_emplace(tileCoord);
  Tile& tile = entry->second;
  if (!isNew) {
    ++tile.holders;
    return;
  }
  engine::Object& parent = engine::Object::Create("Tile", &object());
  parent.SetPosition(m_Map.centre->grid().CentreOf(tileCoord));
  parent.SetActive(m_BlocksVisible);
  tile.lattice = std::make_unique<TileLattice>(parent, TileWidth(tileCoord.z));

  const auto things = std::make_shared<std::vector<glm::vec3>>();
  const auto add = [&, centre = m_Map.centre->centerLocation()](const engine::GeoPoint& place) {
    things->push_back(tiles::Convert::CalculateWorldPosition(centre, place) - parent.position());
  };
  for (const tiles::Place& place : response->places) add(place.point);
  for (const tiles::Spot& spot : response->spots) add(spot.coord);
  tile.things = things;

  const int limitCount = static_cast<int>(response->blocks.size()) / 2 + 1;
  for (const tiles::TileBlock& tileBlock : response->blocks) {
    const std::string& id = tileBlock.block_id;
    Work& work = m_WorkDictionary[id];
    if (work.block == nullptr) {
      work.block = MakeBlock(tileBlock);
      m_States->ReadNew(*work.block, limitCount);
    }
    if (work.block->HasBuilder(tileCoord)) continue;  // twice in one tile
    tile.ids.push_back(id);
    ++work.referenceCounter;
    work.blockCount = work.blockCount == 0 ? limitCount : std::min(work.blockCount, limitCount);
    // The builder keeps its block while the tile itself may have gone.
    AddBuilder(*work.block, {response, &tileBlock}, tileCoord, tile);
  }
  onTileApplied.Raise(*response, tileCoord);
}

std::unique_ptr<CityBlock> CityBlockManager::MakeBlock(const tiles::TileBlock& tileBlock) {
  auto block = std::make_unique<CityBlock>(m_Map, tileBlock);
  block->onPointerClick = [this](const auto& uniqId, const auto& at) { onPointerClick.Raise(uniqId, at); };
  block->onPointerLongClick = [this](const auto& uniqId, const auto& at) {
    onPointerLongClick.Raise(uniqId, at);
  };
  block->SetRemoteModeParameters(m_Selection->remoteMode());
  return block;
}

void CityBlockManager::AddBuilder(CityBlock& block, std::shared_ptr<const tiles::TileBlock> tileBlock,
                                  const glm::ivec3& tileCoord, Tile& tile) {
  const auto [builder, uninitialized] = m_Builders->CreateIfNotExist(BuilderKey(block.uniqId(), tileCoord));
  block.AddBuilder(tileCoord, builder);
  builder.object().SetParent(&tile.lattice->parent());
  if (uninitialized || !builder.ready()) {
    builder.Initialize(std::move(tileBlock), tile.things, tile.lattice->width(), tileCoord,
                       [this, &block](CityBlockBuilder& built) { OnBuilded(block, built); });
  } else {
    OnBuilded(block, builder);
  }
}

// The block outlives the call: its builders are released before it goes.
void CityBlockManager::OnBuilded(CityBlock& block, CityBlockBuilder& builder) {
  builder.SetEnvironmentParameters(m_Environment.ground);
  builder.SetRemoteModeParameters(m_Selection->remoteMode());
  builder.SetVisibleOfZoomLevel(m_PropVisible);
  builder.SetVisibleInCloseUp(!m_BlockInvisibleHashSet.contains(block.uniqId()));
  block.InitializeCopy(builder);
  const auto tile = m_Tiles.find(builder.tileCoordAndZoom());
  if (tile == m_Tiles.end()) return;
  tile->second.lattice->Add(block, builder.plan()->minVertex, builder.plan()->maxVertex);
  ++tile->second.builtCount;
}

void CityBlockManager::ReleaseBuilder(CityBlock& block, const glm::ivec3& tileCoord) {
  const auto builder = block.RemoveBuilder(tileCoord);
  if (!builder) return;
  builder->collider().RemoveEventListeners();
  builder->object().SetParent(&object());
  m_Builders->Release(BuilderKey(block.uniqId(), tileCoord));
}

void CityBlockManager::DestroyGeoTile(const glm::ivec3& tileCoord) {
  const auto found = m_Tiles.find(tileCoord);
  if (found == m_Tiles.end() || --found->second.holders > 0) return;
  for (const std::string& id : found->second.ids) {
    const auto work = m_WorkDictionary.find(id);
    ReleaseBuilder(*work->second.block, tileCoord);
    if (--work->second.referenceCounter > 0) continue;
    m_Selection->SetMarked(*work->second.block, false);
    m_WorkDictionary.erase(work);
  }
  engine::Destroy(found->second.lattice->parent());
  m_Tiles.erase(found);
  onTileDestroyed.Raise(tileCoord);
}

// ---- Blocks

CityBlock* CityBlockManager::GetBlock(const std::string& uniqId) const {
  const auto found = m_WorkDictionary.find(uniqId);
  return found != m_WorkDictionary.end() ? found->second.block.get() : nullptr;
}

const std::vector<CityBlock*>& CityBlockManager::BlocksNear(const glm::vec3& position, float radius) {
  m_Near.clear();
  for (const auto& [coord, tile] : m_Tiles) tile.lattice->Collect(position, radius, m_Near);
  std::ranges::sort(m_Near);
  m_Near.erase(std::unique(m_Near.begin(), m_Near.end()), m_Near.end());
  return m_Near;
}

int CityBlockManager::GetBlockCount(const std::string& uniqId) const {
  const auto found = m_WorkDictionary.find(uniqId);
  return found != m_WorkDictionary.end() ? found->second.blockCount : 0;
}

bool CityBlockManager::IsComplete(const glm::vec3& position, float radius) const {
  const MapLocationObserver& observer = *m_Map.centre;
  const auto location = tiles::Convert::WorldPositionToLocation(observer.centerLocation(), position);
  const auto isComplete = [&](const glm::ivec3& coord) {
    const auto tile = m_Tiles.find(coord);
    return tile != m_Tiles.end() && tile->second.builtCount == tile->second.ids.size();
  };
  return std::ranges::all_of(
      tiles::NearestTiles(location, tiles::kCityBlocksZoom), [&](const glm::ivec3& coord) {
        const TileRect rect = observer.grid().RectOf(coord);
        const glm::vec2 away = glm::abs(glm::vec2(position.x, position.z) - rect.centre());
        return std::max(away.x, away.y) > rect.width / 2 + radius || isComplete(coord);
      });
}

void CityBlockManager::DestroyUnused() { m_Builders->DestroyUnused(); }

}  // namespace field
