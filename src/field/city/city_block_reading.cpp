// Which states are asked for, and when.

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

// An answer waits in the queue that asked for it until that is processed.
CityBlockStates::CityBlockStates(CityBlockManager& blocks, CityBlockSelection& selection,
                                 const state::Game& game)
    : m_Blocks(blocks),
      m_Selection(selection),
      m_Game(game),
      m_StateUpdateListWork(
          kWaitingStates, kStatesInOneRequest,
          [this](const Ids& ids) {
            Ask(ids, false, [this](const States& states) { m_StateUpdateListWork.PushResult(states); });
          },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateChangedCommon(state, false);
          }),
      m_StateGetListWork(
          kWaitingStates, kStatesInOneRequest,
          [this](const Ids& ids) {
            Ask(ids, false, [this](const States& states) { m_StateGetListWork.PushResult(states); });
          },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateGet(state, false);
          }),
      m_StateUpdateFromMasterListWork(
          kWaitingFromMaster, kStatesInOneRequest,
          [this](const Ids& batch, Ids& handedBack) { ReadFromMaster(batch, handedBack); },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateChangedCommon(state, true);
          }) {}

// A block that the server doesn't know reads as one without a state.
void CityBlockStates::Ask(const Ids& uniqIds, bool fromMaster, std::function<void(const States&)> onSuccess) {
  std::make_shared<network::services::Block::States>()->Get(
      uniqIds, fromMaster,
      framework::WhileAlive(m_Blocks, [uniqIds, onSuccess = std::move(onSuccess)](States states) {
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
    CityBlock* block = m_Blocks.GetBlock(id);
    if (block != nullptr && block->connecting()) {  // an answer about it is on its way
      handedBack.push_back(id);
      continue;
    }
    if (block != nullptr) block->SetConnecting(true);
    ids.push_back(id);
  }
  if (ids.empty()) return;
  Ask(ids, true, [this](const States& states) { m_StateUpdateFromMasterListWork.PushResult(states); });
}

void CityBlockStates::Update() {
  // Ripe fields show from the rank on that harvests them.
  if (const auto* player = m_Game.work.playerWork()) {
    const bool before = m_IsHarvestEnabled.value_or(player->harvestEnabled());
    m_IsHarvestEnabled = player->harvestEnabled();
    if (*m_IsHarvestEnabled != before) Refresh();
  }
  m_HarvestSchedule.Update(Now());
  m_StateUpdateListWork.Process();
  m_StateUpdateFromMasterListWork.Process();
  m_StateGetListWork.Process();
  m_VisitResetSchedule.Update(Now());
}

void CityBlockStates::ReadNew(CityBlock& block, int blockCount) {
  block.SetConnecting(true);
  m_StateUpdateListWork.Add(block.uniqId(), blockCount);
}

void CityBlockStates::Refresh() {
  m_Blocks.ForEachBlock([this](const CityBlock& block) {
    m_StateUpdateFromMasterListWork.Add(block.uniqId(), m_Blocks.GetBlockCount(block.uniqId()));
  });
}

void CityBlockStates::Refresh(const Ids& uniqIds) {
  for (const std::string& id : uniqIds) {
    if (m_Blocks.GetBlock(id) != nullptr) m_StateUpdateFromMasterListWork.Add(id, m_Blocks.GetBlockCount(id));
  }
}

void CityBlockStates::ReadAgain(const Ids& uniqIds) {
  if (!CityBlockManager::isGameOn()) return;
  Ask(uniqIds, false, [this](const States& states) {
    for (const StateResponse& state : states) OnStateChangedCommon(state, false);
  });
}

bool CityBlockStates::isUpdateBusy() const {
  return !m_StateUpdateListWork.IsListEmpty() || !m_StateUpdateFromMasterListWork.IsListEmpty();
}

}  // namespace field
