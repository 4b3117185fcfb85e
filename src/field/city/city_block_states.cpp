#include "field/city/city_block_states.h"

#include "engine/services/services.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/world/map.h"
#include "masterdata/tables/blocks.h"
#include "save/player_save.h"
#include "save/settings.h"
#include "state/game/game.h"
#include "state/game/reading/reading.h"
#include "state/game/session/game_constants.h"
#include "ui/widgets/sound_setting.h"

namespace field {

using network::records::Block::StateNumber;
using state::Now;
using EdgeMode = CityBlockBuilder::EdgeMode;

namespace {

constexpr auto kHarvestField = static_cast<int>(masterdata::BlockFixtureType::HarvestField);

std::int64_t EndOfVisit(const state::Game& game, const CityBlockStates::State& state) {
  return state.lastVisitTime.value_or(0) + game.work.constants().visitExpireTime;
}

std::int64_t EndOfGrowth(const state::Game& game, const CityBlockStates::State& state) {
  return state.lastHarvestTime.value_or(0) + game.work.constants().harvestNextTime;
}

// Vibrates the device and shakes the picture.
void Tremble(const Map& map) {
  constexpr int kMilliseconds = 20;
  engine::Services::Current().device->Vibrate(kMilliseconds);
  if (map.rig) map.rig->PlayShake(.25f);
}

}  // namespace

void CityBlockStates::OnStateChanged(const StateResponse& state, bool fromMaster) {
  const CityBlock* block = blocks_.GetBlock(state.blockId);
  const bool isKnown = block != nullptr && block->initialized();
  SetState(state, false, fromMaster, true);
  OnStateGet(state, isKnown);
}

// Decides for the blocks that waited for this state whether they can be painted from afar. If the state's own
// block is loaded, also applies the values that SetState leaves out.
void CityBlockStates::OnStateGet(const StateResponse& state, bool isKnown) {
  SettleWaiting(state.blockId, state.stateNumber == StateNumber::Painted);
  CityBlock* block = blocks_.GetBlock(state.blockId);
  if (block == nullptr) return;
  if (state.criterionBox) onBoxFound.Raise(*block, state.criterionBox->id, isKnown);
  block->remoteRequired = {state.remoteQmp, 0};
  selection_.UpdateMinimumMark(*block);
}

void CityBlockStates::SetState(const State& state, bool tap, bool fromMaster, bool connectState) {
  CityBlock* block = blocks_.GetBlock(state.blockId);
  if (block == nullptr) return;
  const bool wasHeld = tap && heldPaint_.erase(state.blockId) > 0;
  if (const auto held = heldPaint_.find(state.blockId); held != heldPaint_.end() && state.stateNumber) {
    held->second = state;
    return SetState({.blockId = state.blockId}, tap, fromMaster, connectState);
  }
  if (connectState) block->SetConnecting(false);
  block->debugDateTime = std::time(nullptr);
  visitResetSchedule_.RemoveBlock(state.blockId);
  harvestSchedule_.RemoveBlock(state.blockId);

  switch (state.stateNumber.value_or(StateNumber::None)) {
    case StateNumber::None:
    case StateNumber::Visited:
      SetUnpainted(*block, state, tap);
      break;
    case StateNumber::Painted:
      SetPainted(*block, state, tap);
  }  // states that this client doesn't know are ignored
  block->SetRemoteModeParameters(selection_.remoteMode());
  // A recorded walk paints many blocks long after the steps that did.
  if (tap && !wasHeld && block->painted() && game_.save.settings.paintVibrateMode) Tremble(blocks_.map());
  if (block->painted()) {
    OfferNeighbours(*block);
  } else {
    UpdateRemoteTap(*block, fromMaster);
  }
  SettleWaiting(state.blockId, block->painted());
  selection_.Refresh(state.blockId);
}

void CityBlockStates::HoldPaint(const Ids& uniqIds) {
  for (const std::string& id : uniqIds) {
    const CityBlock* block = blocks_.GetBlock(id);
    if (block == nullptr || !block->painted()) heldPaint_.try_emplace(id);
  }
}

void CityBlockStates::ShowPaint(const std::string& uniqId, const std::optional<glm::vec3>& from) {
  const auto held = heldPaint_.find(uniqId);
  if (held == heldPaint_.end()) return;
  const std::optional<State> state = held->second;
  CityBlock* block = blocks_.GetBlock(uniqId);
  if (block != nullptr && from) block->clickedPosition = block->popupPosition = *from;
  if (!state || !from) heldPaint_.erase(held);
  if (state) SetState(*state, from.has_value(), false, false);
}

void CityBlockStates::ShowPaint() {
  for (const auto& [id, state] : std::exchange(heldPaint_, {}))
    if (state) SetState(*state, false, false, false);
}

void CityBlockStates::SetUnpainted(CityBlock& block, const State& state, bool tap) {
  const std::int64_t visitEnd = EndOfVisit(game_, state);
  const bool visited = state.stateNumber == StateNumber::Visited && state.lastVisitTime && Now() < visitEnd;
  block.SetFlags(visited, false, false, false);
  block.SetEdgeParameters(visited ? EdgeMode::Visited : EdgeMode::None);
  SetDefaultFixture(block, tap);
  if (!visited) return;
  visitResetSchedule_.SetBlock(state.blockId, 0, visitEnd);
  onVisited.Raise();
}

// Whether the block is a field that was harvested and isn't ripe yet.
bool CityBlockStates::IsGrowing(const State& state, const masterdata::BlockFixtures& fixture) const {
  return fixture.type == kHarvestField && state.lastHarvestTime && Now() < EndOfGrowth(game_, state);
}

int CityBlockStates::GroundOf(const State& state) const {
  const auto fixture = game_.tables.GetBlockFixtures(state.fixtureId.value_or(0));
  if (state.stateNumber != StateNumber::Painted || fixture == nullptr) return 0;
  return IsGrowing(state, *fixture) ? fixture->growingTexturePattern : fixture->texturePattern;
}

void CityBlockStates::SetPainted(CityBlock& block, const State& state, bool tap) {
  const std::string& id = block.uniqId();
  const bool isNew = !block.painted();
  const int fixtureId = state.fixtureId.value_or(0);
  const auto fixture = game_.tables.GetBlockFixtures(fixtureId);
  const bool isField = fixture != nullptr && fixture->type == kHarvestField;
  const std::int64_t visitEnd = EndOfVisit(game_, state);
  const bool growing = fixture != nullptr && IsGrowing(state, *fixture);
  // A field that has grown again yields nothing until the next visit.
  const bool visited = !(isField && state.lastHarvestTime) && state.lastVisitTime && Now() < visitEnd;

  block.SetFlags(visited || growing, true, isField && visited, false);
  block.SetEdgeParameters(growing               ? EdgeMode::PaintedHarvested
                          : visited && !isField ? EdgeMode::PaintedVisited
                                                : EdgeMode::None);
  if (growing) harvestSchedule_.SetBlock(id, fixtureId, EndOfGrowth(game_, state));
  if (visited) visitResetSchedule_.SetBlock(id, fixtureId, visitEnd);

  onPainted.Raise(block);
  if (fixture == nullptr) return SetDefaultFixture(block, tap);  // the client doesn't know the fixture
  block.SetFixture(fixture);
  block.SetGroundAndPropParameters(
      GroundOf(state), growing ? fixture->growingPropsPrefabId : fixture->yeildPropsPrefabId, tap, true);
  if (!tap) return;
  if (isNew) block.PlayPaint();
  ui::SoundSetting::PlaySound("SE_OPEN_BLOCK", block.popupPosition);
}

void CityBlockStates::SetDefaultFixture(CityBlock& block, bool tap) {
  block.SetFixture(nullptr);
  block.SetGroundAndPropParameters(0, 0, tap, true);
}

// Lets the player paint the unpainted neighbours of a painted block from afar.
void CityBlockStates::OfferNeighbours(const CityBlock& painted) {
  for (const Ids* ids : {&painted.neighboringCityBlockIds(), &painted.linkCityBlockIds()}) {
    for (const std::string& id : *ids) OfferRemoteTap(id);
  }
}

void CityBlockStates::OfferRemoteTap(const std::string& uniqId) {
  CityBlock* block = blocks_.GetBlock(uniqId);
  if (block == nullptr || !block->initialized() || block->painted()) return;
  block->SetRemoteTapEnabled(true);
  selection_.Refresh(uniqId);
}

// Decides whether an unpainted block can be painted from afar, which takes a painted neighbour or linked
// block. Requests the states that are missing, and lets the block wait for them.
void CityBlockStates::UpdateRemoteTap(CityBlock& block, bool fromMaster) {
  Ids unknown, absent;
  int limit = 0;
  for (const Ids* ids : {&block.neighboringCityBlockIds(), &block.linkCityBlockIds()}) {
    for (const std::string& id : *ids) {
      const CityBlock* other = blocks_.GetBlock(id);
      if (other == nullptr) {
        absent.push_back(id);
        continue;
      }
      const int batchLimit = blocks_.GetBatchLimit(id);
      if (batchLimit > 0 && (limit == 0 || batchLimit < limit)) limit = batchLimit;
      if (!other->initialized()) {
        unknown.push_back(id);
      } else if (other->painted()) {
        block.SetRemoteTapEnabled(true);
        return;
      }
    }
  }
  block.SetRemoteTapEnabled(false);
  for (const std::string& id : unknown) waitingFor_[id].insert(block.uniqId());
  for (const std::string& id : absent) {
    auto& waiting = waitingFor_[id];
    if (waiting.empty()) {
      if (fromMaster) {
        staleBlocks_.Add(id, limit);
      } else {
        farBlocks_.Add(id, limit);
      }
    }
    waiting.insert(block.uniqId());
  }
}

void CityBlockStates::SettleWaiting(const std::string& uniqId, bool painted) {
  const auto node = waitingFor_.extract(uniqId);
  if (!node || !painted) return;
  for (const std::string& id : node.mapped()) OfferRemoteTap(id);
}

// ---- Timers

void CityBlockStates::OnHarvestable(const std::string& uniqId, int fixtureId) {
  CityBlock* block = blocks_.GetBlock(uniqId);
  if (block == nullptr) return;
  selection_.Refresh(uniqId);
  const auto fixture = game_.tables.GetBlockFixtures(fixtureId);
  if (!block->canCommunicate() || fixture == nullptr) return;
  block->SetFlags(false, true, false, false);
  block->SetEdgeParameters(EdgeMode::None);
  ShowExpired(*block, *fixture);
}

void CityBlockStates::OnVisitReset(const std::string& uniqId, int fixtureId) {
  CityBlock* block = blocks_.GetBlock(uniqId);
  if (block == nullptr || !block->canCommunicate()) return;
  block->SetFlags(false, block->painted(), false, false);
  block->SetEdgeParameters(EdgeMode::None);
  if (!block->painted()) {
    SetDefaultFixture(*block, false);
    return UpdateRemoteTap(*block, false);
  }
  if (const auto fixture = game_.tables.GetBlockFixtures(fixtureId)) ShowExpired(*block, *fixture);
}

// Resets the look of a painted block whose visit or growth has ended.
void CityBlockStates::ShowExpired(CityBlock& block, const masterdata::BlockFixtures& fixture) {
  block.SetGroundAndPropParameters(fixture.texturePattern, fixture.yeildPropsPrefabId, false, false);
  block.SetSelected(false, false, glm::vec4(0, 0, 0, 1));
}

}  // namespace field
