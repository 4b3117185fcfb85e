// What a state of the server means for a block: its flags, its look, its timers, and which of its neighbours
// can be painted from afar.
//
//   blank ── visit ──► visited ── a day ──► blank
//     └───── paint ──► painted for good; a harvest field yields on a visit, then grows for some hours

#include "field/blocks/block_effects.h"
#include "field/city/city_block_manager.h"
#include "framework/objects/call.h"

namespace App::Field::Maps {

using Network::Entity::Block::StateNumber;
using EdgeMode = CityBlockBuilder::EdgeMode;

namespace {

constexpr std::int64_t kVisitExpireTime = 86400;  // seconds
constexpr int kHarvestField = 1;                  // type of a fixture

}  // namespace

void CityBlockManager::OnStateChangedCommon(const StateResponse& state, bool fromMaster) {
  SettleWaiting(state.blockId, state.stateNumber == StateNumber::Painted);
  CityBlock* block = GetBlock(state.blockId);
  if (block == nullptr) return;
  SetState(state, false, fromMaster, true);
  block->remoteRequired = {state.remoteQmp, 0};
  UpdateMinimumMark(*block);
}

void CityBlockManager::SetState(const State& state, bool tap, bool fromMaster, bool connectState) {
  CityBlock* block = GetBlock(state.blockId);
  if (block == nullptr) return;
  if (connectState) block->SetConnecting(false);
  m_VisitResetSchedule.RemoveBlock(state.blockId);
  m_HarvestSchedule.RemoveBlock(state.blockId);

  const std::int64_t visitEnd = state.lastVisitTime.value_or(0) + kVisitExpireTime;
  const bool visited = state.lastVisitTime && Now() < visitEnd;
  if (state.stateNumber == StateNumber::Painted) {
    SetPainted(*block, state, tap);
  } else if (state.stateNumber == StateNumber::Visited && visited) {
    block->SetFlags(true, false, false, false);
    block->SetEdgeParameters(EdgeMode::Visited);
    SetFixtureDefault(*block, tap);
    m_VisitResetSchedule.SetBlock(state.blockId, 0, visitEnd);
  } else {
    block->SetFlags(false, false, false, false);
    block->SetEdgeParameters(EdgeMode::None);
    SetFixtureDefault(*block, tap);
  }
  block->SetRemoteModeParameters(m_RemoteMode);
  if (!block->painted()) UpdateRemoteTap(*block, fromMaster);
  SettleWaiting(state.blockId, block->painted());
  m_SelectedUniqIdsRefresh.insert(state.blockId);
}

void CityBlockManager::SetPainted(CityBlock& block, const State& state, bool tap) {
  const std::string& id = block.uniqId();
  const auto* database = App::Data::Database::instance();
  const auto fixture =
      database != nullptr ? database->GetBlockFixtures(state.fixtureId.value_or(0)) : nullptr;
  const bool isField = fixture != nullptr && fixture->type == kHarvestField;
  const std::int64_t visitEnd = state.lastVisitTime.value_or(0) + kVisitExpireTime;
  const std::int64_t harvestEnd = state.lastHarvestTime.value_or(0) + game->harvestNextTime();
  const bool visited = state.lastVisitTime && Now() < visitEnd;
  const bool growing = isField && state.lastHarvestTime && Now() < harvestEnd;
  const bool harvestable = isField && !state.lastHarvestTime && visited;

  if (growing) {
    block.SetFlags(true, true, false, false);
    block.SetEdgeParameters(EdgeMode::PaintedHarvested);
    m_HarvestSchedule.SetBlock(id, fixture->id, harvestEnd);
  } else if (isField) {
    block.SetFlags(harvestable, true, harvestable, false);
    block.SetEdgeParameters(EdgeMode::None);
    if (harvestable) m_VisitResetSchedule.SetBlock(id, fixture->id, visitEnd);
  } else {
    block.SetFlags(visited, true, false, false);
    block.SetEdgeParameters(visited ? EdgeMode::PaintedVisited : EdgeMode::None);
    if (visited) m_VisitResetSchedule.SetBlock(id, state.fixtureId.value_or(0), visitEnd);
  }

  // A fixture that this client doesn't know is painted all the same, on bare ground.
  if (fixture == nullptr) {
    SetFixtureDefault(block, tap);
  } else {
    block.SetFixture(fixture);
    block.SetGroundAndPropParameters(growing ? fixture->growingTexturePattern : fixture->texturePattern,
                                     growing ? fixture->growingPropsPrefabId : fixture->yeildPropsPrefabId,
                                     tap, true);
  }
  if (tap) {
    Fwk::Core::Call(BlockEffects::Current().playSound, "SE_OPEN_BLOCK");
    Fwk::Core::Call(BlockEffects::Current().vibratePaint);
  }
  for (const Ids* ids : {&block.neighboringCityBlockIds(), &block.linkCityBlockIds()}) {
    for (const std::string& neighbour : *ids) {
      CityBlock* other = GetBlock(neighbour);
      if (other == nullptr || !other->initialized() || other->painted()) continue;
      other->SetRemoteTapEnabled(true);
      m_SelectedUniqIdsRefresh.insert(neighbour);
    }
  }
}

void CityBlockManager::SetFixtureDefault(CityBlock& block, bool tap) {
  block.SetFixture(nullptr);
  block.SetGroundAndPropParameters(0, 0, tap, true);
}

// An unpainted block can be painted from afar when a neighbour or link is painted. What isn't known yet is
// asked for, and the block waits for it.
void CityBlockManager::UpdateRemoteTap(CityBlock& block, bool fromMaster) {
  Ids unknown, absent;
  int limit = 0;
  for (const Ids* ids : {&block.neighboringCityBlockIds(), &block.linkCityBlockIds()}) {
    for (const std::string& id : *ids) {
      const auto work = m_WorkDictionary.find(id);
      if (work == m_WorkDictionary.end()) {
        absent.push_back(id);
        continue;
      }
      if (work->second.blockCount > 0 && (limit == 0 || work->second.blockCount < limit))
        limit = work->second.blockCount;
      if (!work->second.block->initialized()) {
        unknown.push_back(id);
      } else if (work->second.block->painted()) {
        block.SetRemoteTapEnabled(true);
        return;
      }
    }
  }
  block.SetRemoteTapEnabled(false);
  for (const std::string& id : unknown) m_NeighboringCheckDictionary[id].insert(block.uniqId());
  for (const std::string& id : absent) {
    auto& waiting = m_NeighboringCheckDictionary[id];
    if (waiting.empty()) {
      if (fromMaster) {
        m_StateUpdateFromMasterListWork->Add(id, limit);
      } else {
        m_StateGetListWork->Add(id, limit);
      }
    }
    waiting.insert(block.uniqId());
  }
}

void CityBlockManager::SettleWaiting(const std::string& uniqId, bool painted) {
  const auto node = m_NeighboringCheckDictionary.extract(uniqId);
  if (!node || !painted) return;
  for (const std::string& id : node.mapped()) {
    CityBlock* block = GetBlock(id);
    if (block == nullptr || block->painted()) continue;
    block->SetRemoteTapEnabled(true);
    m_SelectedUniqIdsRefresh.insert(id);
  }
}

// ---- Timers

void CityBlockManager::OnHarvestable(const std::string& uniqId, int fixtureId) {
  CityBlock* block = GetBlock(uniqId);
  if (block == nullptr) return;
  m_SelectedUniqIdsRefresh.insert(uniqId);
  const auto* database = App::Data::Database::instance();
  const auto fixture = database != nullptr ? database->GetBlockFixtures(fixtureId) : nullptr;
  if (!block->isCanCommunicate() || fixture == nullptr) return;
  block->SetFlags(false, true, false, false);
  block->SetEdgeParameters(EdgeMode::None);
  block->SetGroundAndPropParameters(fixture->texturePattern, fixture->yeildPropsPrefabId, false, false);
}

void CityBlockManager::OnVisitReset(const std::string& uniqId, int fixtureId) {
  CityBlock* block = GetBlock(uniqId);
  if (block == nullptr || !block->isCanCommunicate()) return;
  const bool painted = block->painted();
  const bool remoteTapEnabled = block->remoteTapEnabled();
  block->SetFlags(false, painted, false, false);
  block->SetEdgeParameters(EdgeMode::None);
  m_SelectedUniqIdsRefresh.insert(uniqId);
  if (!painted) {
    block->SetRemoteTapEnabled(remoteTapEnabled);  // its neighbours are what they were
    SetFixtureDefault(*block, false);
    return;
  }
  const auto* database = App::Data::Database::instance();
  if (const auto fixture = database != nullptr ? database->GetBlockFixtures(fixtureId) : nullptr) {
    block->SetGroundAndPropParameters(fixture->texturePattern, fixture->yeildPropsPrefabId, false, false);
  }
}

}  // namespace App::Field::Maps
