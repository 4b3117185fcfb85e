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

// None for an id that the master data lacks.
App::Data::RowRef<App::Data::BlockFixtures> FindFixture(int id) {
  const auto* database = App::Data::Database::instance();
  return database != nullptr ? database->GetBlockFixtures(id) : nullptr;
}

}  // namespace

void CityBlockManager::OnStateChangedCommon(const StateResponse& state, bool fromMaster) {
  SetState(state, false, fromMaster, true);
  OnStateGet(state);
}

// What matters of a state also for blocks that aren't loaded.
void CityBlockManager::OnStateGet(const StateResponse& state) {
  SettleWaiting(state.blockId, state.stateNumber == StateNumber::Painted);
  CityBlock* block = GetBlock(state.blockId);
  if (block == nullptr) return;
  if (state.criterionBox) {
    m_SectionBlockUpdate |=
        Fwk::Core::CallOr(BlockEffects::Current().addCriterionBox, false, state.blockId,
                          block->sectionBlockId(), block->location(), state.criterionBox->id);
  }
  block->remoteRequired = {state.remoteQmp, 0};
  UpdateMinimumMark(*block);
}

void CityBlockManager::SetState(const State& state, bool tap, bool fromMaster, bool connectState) {
  CityBlock* block = GetBlock(state.blockId);
  if (block == nullptr) return;
  if (connectState) block->SetConnecting(false);
  m_VisitResetSchedule.RemoveBlock(state.blockId);
  m_HarvestSchedule.RemoveBlock(state.blockId);

  switch (state.stateNumber.value_or(StateNumber::None)) {
    case StateNumber::None:
    case StateNumber::Visited:
      SetUnpainted(*block, state, tap);
      break;
    case StateNumber::Painted:
      SetPainted(*block, state, tap);
  }  // a number that this client doesn't know changes nothing
  block->SetRemoteModeParameters(m_RemoteMode);
  block->painted() ? OfferNeighbours(*block) : UpdateRemoteTap(*block, fromMaster);
  SettleWaiting(state.blockId, block->painted());
  m_SelectedUniqIdsRefresh.insert(state.blockId);
}

void CityBlockManager::SetUnpainted(CityBlock& block, const State& state, bool tap) {
  const std::int64_t visitEnd = state.lastVisitTime.value_or(0) + kVisitExpireTime;
  const bool visited = state.stateNumber == StateNumber::Visited && state.lastVisitTime && Now() < visitEnd;
  block.SetFlags(visited, false, false, false);
  block.SetEdgeParameters(visited ? EdgeMode::Visited : EdgeMode::None);
  SetFixtureDefault(block, tap);
  if (visited) m_VisitResetSchedule.SetBlock(state.blockId, 0, visitEnd);
}

void CityBlockManager::SetPainted(CityBlock& block, const State& state, bool tap) {
  const std::string& id = block.uniqId();
  const int fixtureId = state.fixtureId.value_or(0);
  const auto fixture = FindFixture(fixtureId);
  const bool isField = fixture != nullptr && fixture->type == kHarvestField;
  const std::int64_t visitEnd = state.lastVisitTime.value_or(0) + kVisitExpireTime;
  const std::int64_t harvestEnd = state.lastHarvestTime.value_or(0) + game->harvestNextTime();
  const bool growing = isField && state.lastHarvestTime && Now() < harvestEnd;
  // A field that has grown again yields nothing before the next visit.
  const bool visited = !(isField && state.lastHarvestTime) && state.lastVisitTime && Now() < visitEnd;

  block.SetFlags(visited || growing, true, isField && visited, false);
  block.SetEdgeParameters(growing               ? EdgeMode::PaintedHarvested
                          : visited && !isField ? EdgeMode::PaintedVisited
                                                : EdgeMode::None);
  if (growing) m_HarvestSchedule.SetBlock(id, fixtureId, harvestEnd);
  if (visited) m_VisitResetSchedule.SetBlock(id, fixtureId, visitEnd);

  Fwk::Core::Call(BlockEffects::Current().removeCriterionBox, id);
  if (fixture == nullptr) return SetFixtureDefault(block, tap);  // one that this client doesn't know
  block.SetFixture(fixture);
  block.SetGroundAndPropParameters(growing ? fixture->growingTexturePattern : fixture->texturePattern,
                                   growing ? fixture->growingPropsPrefabId : fixture->yeildPropsPrefabId, tap,
                                   true);
  if (!tap) return;
  Fwk::Core::Call(BlockEffects::Current().playSound, "SE_OPEN_BLOCK");
  Fwk::Core::Call(BlockEffects::Current().vibratePaint);
}

void CityBlockManager::SetFixtureDefault(CityBlock& block, bool tap) {
  block.SetFixture(nullptr);
  block.SetGroundAndPropParameters(0, 0, tap, true);
}

// The unpainted blocks beside a painted one can be painted from afar.
void CityBlockManager::OfferNeighbours(const CityBlock& painted) {
  for (const Ids* ids : {&painted.neighboringCityBlockIds(), &painted.linkCityBlockIds()}) {
    for (const std::string& id : *ids) OfferRemoteTap(id);
  }
}

void CityBlockManager::OfferRemoteTap(const std::string& uniqId) {
  CityBlock* block = GetBlock(uniqId);
  if (block == nullptr || !block->initialized() || block->painted()) return;
  block->SetRemoteTapEnabled(true);
  m_SelectedUniqIdsRefresh.insert(uniqId);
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
  for (const std::string& id : node.mapped()) OfferRemoteTap(id);
}

// ---- Timers

void CityBlockManager::OnHarvestable(const std::string& uniqId, int fixtureId) {
  CityBlock* block = GetBlock(uniqId);
  if (block == nullptr) return;
  m_SelectedUniqIdsRefresh.insert(uniqId);
  const auto fixture = FindFixture(fixtureId);
  if (!block->isCanCommunicate() || fixture == nullptr) return;
  block->SetFlags(false, true, false, false);
  block->SetEdgeParameters(EdgeMode::None);
  ShowExpired(*block, *fixture);
}

void CityBlockManager::OnVisitReset(const std::string& uniqId, int fixtureId) {
  CityBlock* block = GetBlock(uniqId);
  if (block == nullptr || !block->isCanCommunicate()) return;
  block->SetFlags(false, block->painted(), false, false);
  block->SetEdgeParameters(EdgeMode::None);
  if (!block->painted()) return SetFixtureDefault(*block, false);
  if (const auto fixture = FindFixture(fixtureId)) ShowExpired(*block, *fixture);
}

// A painted block whose visit or growth has ended by itself.
void CityBlockManager::ShowExpired(CityBlock& block, const App::Data::BlockFixtures& fixture) {
  block.SetGroundAndPropParameters(fixture.texturePattern, fixture.yeildPropsPrefabId, false, false);
  block.SetSelected(false, false, glm::vec4(0, 0, 0, 1));
}

}  // namespace App::Field::Maps
