#include "field/city/city_block_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "field/blocks/block_effects.h"
#include "field/world/map_location_observer.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"
#include "tiles/constants.h"

namespace App::Field::Maps {

namespace {

constexpr int kStatesInOneRequest = 128;
constexpr int kWaitingStates = 2048, kWaitingFromMaster = 256;

// The pool's key of a block's builder in one tile.
std::string BuilderKey(const std::string& uniqId, const glm::ivec3& tileCoord) {
  return fmt::format("{}({}, {}, {})", uniqId, tileCoord.x, tileCoord.y, tileCoord.z);
}

float TileWidth(int zoom) { return std::ldexp(Constants::GameBaseSize, Constants::ZoomLevel - zoom); }

}  // namespace

std::int64_t CityBlockManager::Now() {
  const auto* clock = General::TimeManager::instance();
  return clock != nullptr ? clock->GetUnixTimeMillisecond() / 1000 : 0;
}

void CityBlockManager::OnCreateSingleton() {
  const auto read = [this](auto queue, bool fromMaster) {
    return [this, queue, fromMaster](const Ids& ids) {
      CityBlockUpdater::GetStates(
          ids,
          Fwk::Core::WhileAlive(
              *this,
              [this, queue](const CityBlockUpdater::States& states) { (this->*queue)->PushResult(states); }),
          fromMaster);
    };
  };
  const auto apply = [this](bool fromMaster) {
    return [this, fromMaster](const CityBlockUpdater::States& states) {
      for (const StateResponse& state : states) OnStateChangedCommon(state, fromMaster);
    };
  };
  const auto learn = [this](const CityBlockUpdater::States& states) {
    for (const StateResponse& state : states) OnStateGet(state);
  };
  using Limited = ListLimitWork<std::string, StateResponse>;
  m_StateUpdateListWork =
      std::make_unique<Limited>(kWaitingStates, kStatesInOneRequest,
                                read(&CityBlockManager::m_StateUpdateListWork, false), apply(false));
  m_StateGetListWork = std::make_unique<Limited>(kWaitingStates, kStatesInOneRequest,
                                                 read(&CityBlockManager::m_StateGetListWork, false), learn);
  m_StateUpdateFromMasterListWork = std::make_unique<ListReturnWork<std::string, StateResponse>>(
      kWaitingFromMaster, kStatesInOneRequest,
      [this, send = read(&CityBlockManager::m_StateUpdateFromMasterListWork, true)](const Ids& batch,
                                                                                    Ids& handedBack) {
        Ids ids;
        for (const std::string& id : batch) {
          CityBlock* block = GetBlock(id);
          if (block != nullptr && block->connecting()) {  // an answer about it is on its way
            handedBack.push_back(id);
            continue;
          }
          if (block != nullptr) block->SetConnecting(true);
          ids.push_back(id);
        }
        if (!ids.empty()) send(ids);
      },
      apply(true));
}

void CityBlockManager::OnDestroySingleton() {
  m_WorkDictionary.clear();
  m_Tiles.clear();
  BlockManager::OnDestroySingleton();
}

void CityBlockManager::OnStart() {
  MapLocationObserver::AddListenerOfReset(*this, [this](const glm::vec3&) { OnResetPosition(); });
}

void CityBlockManager::OnUpdate() {
  if (!isGameOn()) return;
  m_HarvestSchedule.Update(Now());
  UpdateInArea();
  UpdateRenderer(engine::Engine::Current().clock().delta);
  if (std::exchange(m_SectionBlockUpdate, false)) {
    Fwk::Core::Call(BlockEffects::Current().putSectionPercents);
  }
  m_StateUpdateListWork->Process();
  m_StateUpdateFromMasterListWork->Process();
  m_StateGetListWork->Process();
  m_VisitResetSchedule.Update(Now());
  UpdateMinimumMarkByEfficacy();
}

void CityBlockManager::OnResetPosition() {
  for (auto& [coord, tile] : m_Tiles) tile.lattice->parent().SetPosition(tileCentre(coord));
  ForEachBlock([](CityBlock& block) { block.ForcePositionUpdate(); });
}

// ---- Tiles

void CityBlockManager::ApplyGeoTile(const std::shared_ptr<const Mapgeo::TileData>& response,
                                    const glm::ivec3& tileCoord) {
  if (response == nullptr) return;
  const auto [entry, isNew] = m_Tiles.try_emplace(tileCoord);
  Tile& tile = entry->second;
  if (!isNew) {
    ++tile.holders;
    return;
  }
  engine::Object& parent = engine::Object::Create("Tile", &object());
  parent.SetPosition(tileCentre(tileCoord));
  parent.SetActive(m_BlocksVisible);
  tile.lattice = std::make_unique<TileLattice>(parent, TileWidth(tileCoord.z));

  const int limitCount = static_cast<int>(response->blocks.size()) / 2 + 1;
  for (const Mapgeo::TileBlock& tileBlock : response->blocks) {
    const std::string& id = tileBlock.block_id;
    Work& work = m_WorkDictionary[id];
    if (work.block == nullptr) {
      work.block = std::make_unique<CityBlock>(tileBlock);
      work.block->onPointerClick = [this](const auto& uniqId, const auto& at) {
        onPointerClick.Raise(uniqId, at);
      };
      work.block->onPointerLongClick = [this](const auto& uniqId, const auto& at) {
        onPointerLongClick.Raise(uniqId, at);
      };
      work.block->SetRemoteModeParameters(m_RemoteMode);
      work.block->SetConnecting(true);
      m_StateUpdateListWork->Add(id, limitCount);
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

void CityBlockManager::AddBuilder(CityBlock& block, std::shared_ptr<const Mapgeo::TileBlock> tileBlock,
                                  const glm::ivec3& tileCoord, Tile& tile) {
  const auto [builder, uninitialized] = CreateIfNotExist(BuilderKey(block.uniqId(), tileCoord));
  block.AddBuilder(tileCoord, builder);
  builder.object().SetParent(&tile.lattice->parent());
  if (uninitialized || !builder.ready()) {
    builder.Initialize(std::move(tileBlock), tile.lattice->width(), tileCoord,
                       [this, &block](CityBlockBuilder& built) { OnBuilded(block, built); });
  } else {
    OnBuilded(block, builder);
  }
}

// The block outlives the call: its builders are released before it goes.
void CityBlockManager::OnBuilded(CityBlock& block, CityBlockBuilder& builder) {
  builder.SetEnvironmentParameters(m_Environment.ground);
  builder.SetRemoteModeParameters(m_RemoteMode);
  builder.SetVisibleOfZoomLevel(m_PropVisible);
  block.InitializeCopy(builder);
  const auto tile = m_Tiles.find(builder.tileCoordAndZoom());
  if (tile != m_Tiles.end())
    tile->second.lattice->Add(block, builder.plan()->minVertex, builder.plan()->maxVertex);
}

void CityBlockManager::ReleaseBuilder(CityBlock& block, const glm::ivec3& tileCoord) {
  const auto builder = block.RemoveBuilder(tileCoord);
  if (!builder) return;
  builder->collider().RemoveEventListeners();
  builder->object().SetParent(&object());
  Release(BuilderKey(block.uniqId(), tileCoord));
}

void CityBlockManager::DestroyGeoTile(const glm::ivec3& tileCoord) {
  const auto found = m_Tiles.find(tileCoord);
  if (found == m_Tiles.end() || --found->second.holders > 0) return;
  for (const std::string& id : found->second.ids) {
    const auto work = m_WorkDictionary.find(id);
    ReleaseBuilder(*work->second.block, tileCoord);
    if (--work->second.referenceCounter > 0) continue;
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
  const auto repeated = std::ranges::unique(m_Near);
  m_Near.erase(repeated.begin(), repeated.end());
  return m_Near;
}

void CityBlockManager::Refresh() {
  for (const auto& [id, work] : m_WorkDictionary) m_StateUpdateFromMasterListWork->Add(id, work.blockCount);
}

void CityBlockManager::Refresh(const Ids& uniqIds) {
  for (const std::string& id : uniqIds) {
    const auto work = m_WorkDictionary.find(id);
    if (work != m_WorkDictionary.end()) m_StateUpdateFromMasterListWork->Add(id, work->second.blockCount);
  }
}

bool CityBlockManager::isUpdateBusy() const {
  return !m_StateUpdateListWork->IsListEmpty() || !m_StateUpdateFromMasterListWork->IsListEmpty();
}

}  // namespace App::Field::Maps
