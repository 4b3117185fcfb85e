// Which states are asked for, and when.

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/city/city_block_updater.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"

namespace field {

using framework::WhileAlive;
using States = CityBlockUpdater::States;

namespace {

constexpr int kStatesInOneRequest = 128;
constexpr int kWaitingStates = 2048, kWaitingFromMaster = 256;

}  // namespace

// An answer waits in the queue that asked for it until that is processed.
CityBlockStates::CityBlockStates(CityBlockManager& blocks, CityBlockSelection& selection)
    : m_Blocks(blocks),
      m_Selection(selection),
      m_StateUpdateListWork(
          kWaitingStates, kStatesInOneRequest,
          [this](const Ids& ids) {
            CityBlockUpdater::GetStates(
                ids, WhileAlive(m_Blocks, [this](const States& s) { m_StateUpdateListWork.PushResult(s); }),
                false);
          },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateChangedCommon(state, false);
          }),
      m_StateGetListWork(
          kWaitingStates, kStatesInOneRequest,
          [this](const Ids& ids) {
            CityBlockUpdater::GetStates(
                ids, WhileAlive(m_Blocks, [this](const States& s) { m_StateGetListWork.PushResult(s); }),
                false);
          },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateGet(state);
          }),
      m_StateUpdateFromMasterListWork(
          kWaitingFromMaster, kStatesInOneRequest,
          [this](const Ids& batch, Ids& handedBack) { ReadFromMaster(batch, handedBack); },
          [this](const States& states) {
            for (const StateResponse& state : states) OnStateChangedCommon(state, true);
          }) {}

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
  CityBlockUpdater::GetStates(
      ids, WhileAlive(m_Blocks, [this](const States& s) { m_StateUpdateFromMasterListWork.PushResult(s); }),
      true);
}

std::int64_t CityBlockStates::Now() {
  const auto* clock = framework::TimeManager::instance();
  return clock != nullptr ? clock->GetUnixTimeMillisecond() / 1000 : 0;
}

void CityBlockStates::Update() {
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
  CityBlockUpdater::GetStates(uniqIds,
                              WhileAlive(m_Blocks,
                                         [this](const States& states) {
                                           for (const auto& state : states)
                                             OnStateChangedCommon(state, false);
                                         }),
                              false);
}

bool CityBlockStates::isUpdateBusy() const {
  return !m_StateUpdateListWork.IsListEmpty() || !m_StateUpdateFromMasterListWork.IsListEmpty();
}

}  // namespace field
