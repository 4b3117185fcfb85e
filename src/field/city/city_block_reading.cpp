// The part of CityBlockStates that decides which states are requested, and when.

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "framework/objects/call.h"
#include "network/services/blocks.h"
#include "state/game/game.h"
#include "state/game/player_work.h"
#include "state/game/reading/reading.h"

namespace field {

using state::Now;

namespace {

constexpr int kStatesInOneRequest = 128;
constexpr int kWaitingStates = 2048, kWaitingFromMaster = 256;

}  // namespace

// Sets up the queues, which request states in batches, and apply the answers in their next Process.
CityBlockStates::CityBlockStates(CityBlockManager& blocks, CityBlockSelection& selection,
                                 const state::Game& game)
    : blocks_(blocks),
      selection_(selection),
      game_(game),
      newBlocks_(
          kWaitingStates, kStatesInOneRequest,
          [this](const Ids& ids) {
            Ask(ids, false, [this](const States& states) { newBlocks_.PushResult(states); });
          },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateChanged(state, false);
          }),
      farBlocks_(
          kWaitingStates, kStatesInOneRequest,
          [this](const Ids& ids) {
            Ask(ids, false, [this](const States& states) { farBlocks_.PushResult(states); });
          },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateGet(state, false);
          }),
      staleBlocks_(
          kWaitingFromMaster, kStatesInOneRequest,
          [this](const Ids& batch, Ids& handedBack) { ReadFromMaster(batch, handedBack); },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateChanged(state, true);
          }) {}

// Requests the states of blocks. A block that the server doesn't know gets an empty state.
void CityBlockStates::Ask(const Ids& uniqIds, bool fromMaster, std::function<void(const States&)> onSuccess) {
  std::make_shared<network::services::Block::States>()->Get(
      uniqIds, fromMaster,
      framework::WhileAlive(blocks_, [uniqIds, onSuccess = std::move(onSuccess)](States states) {
        std::unordered_set<std::string> named;
        for (const StateResponse& state : states) named.insert(state.blockId);
        for (const std::string& id : uniqIds) {
          if (named.insert(id).second) states.emplace_back().blockId = id;
        }
        onSuccess(states);
      }));
}

void CityBlockStates::ReadFromMaster(const Ids& batch, Ids& handedBack) {
  Ids ids;
  for (const std::string& id : batch) {
    CityBlock* block = blocks_.GetBlock(id);
    if (block != nullptr && block->connecting()) {  // another answer about the block is on its way
      handedBack.push_back(id);
      continue;
    }
    if (block != nullptr) block->SetConnecting(true);
    ids.push_back(id);
  }
  if (ids.empty()) return;
  Ask(ids, true, [this](const States& states) { staleBlocks_.PushResult(states); });
}

void CityBlockStates::Update() {
  // Ripe fields are only shown to players whose rank allows harvesting. When the player reaches that rank,
  // all states are read again.
  if (const auto* player = game_.work.playerWork()) {
    const bool before = isHarvestEnabled_.value_or(player->harvestEnabled());
    isHarvestEnabled_ = player->harvestEnabled();
    if (*isHarvestEnabled_ != before) Refresh();
  }
  harvestSchedule_.Update(Now());
  newBlocks_.Process();
  staleBlocks_.Process();
  farBlocks_.Process();
  visitResetSchedule_.Update(Now());
}

void CityBlockStates::ReadNew(CityBlock& block, int batchLimit) {
  block.SetConnecting(true);
  newBlocks_.Add(block.uniqId(), batchLimit);
}

void CityBlockStates::Refresh() {
  blocks_.ForEachBlock([this](const CityBlock& block) {
    staleBlocks_.Add(block.uniqId(), blocks_.GetBatchLimit(block.uniqId()));
  });
}

void CityBlockStates::Refresh(const Ids& uniqIds) {
  for (const std::string& id : uniqIds) {
    if (blocks_.GetBlock(id) != nullptr) staleBlocks_.Add(id, blocks_.GetBatchLimit(id));
  }
}

void CityBlockStates::ReadAgain(const Ids& uniqIds, std::function<void()> onRead) {
  if (!CityBlockManager::isGameOn()) return;
  Ask(uniqIds, false, [this, onRead = std::move(onRead)](const States& states) {
    while (staleBlocks_.ProcessReply()) continue;  // older answers, which would undo this one later
    for (const StateResponse& state : states) OnStateChanged(state, false);
    framework::Call(onRead);
  });
}

bool CityBlockStates::isUpdateBusy() const {
  return !newBlocks_.IsListEmpty() || !staleBlocks_.IsListEmpty();
}

}  // namespace field
