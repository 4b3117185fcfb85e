#include "field/city/city_block_replies.h"

#include <algorithm>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/effects/popup_label_manager.h"
#include "field/world/map.h"
#include "framework/records/json.h"
#include "state/game/game_work.h"
#include "state/game/reading/reading.h"
#include "state/game/session/block_paint.h"
#include "ui/logs/acquisition_log_manager.h"
#include "ui/logs/information_log_manager.h"
#include "ui/text/block_name.h"
#include "ui/widgets/sound_setting.h"

namespace field {

using network::records::Block::StateNumber;

namespace {

constexpr int kSection = 2;  // the blockLevel of sections

// Shows what the player gets as numbers that rise from the block, or as lines of the log if the block is out
// of sight.
void TellGains(const Map& map, const network::records::Block::StateChangingResult& result,
               const CityBlock* block) {
  using Kind = PopupLabelManager::Kind;
  const auto popUp = [&](Kind kind, int value) {
    return block != nullptr && map.numbers && map.numbers->Add(kind, value, block->popupPosition);
  };
  auto* log = ui::AcquisitionLogManager::instance();
  const int walkStones = result.harvestReward ? result.harvestReward->walkStones : 0, cost = result.usedQmp;
  if (walkStones > 0 && !popUp(Kind::WalkStones, walkStones) && log != nullptr) log->AddWalkStone(walkStones);
  if (cost > 0 && !popUp(Kind::WalkingPoints, -cost) && log != nullptr) log->AddMinusWalkingPoints(-cost);
}

void TellRankExp(const network::records::Block::AddedRankExps& added, const std::string& blockName) {
  auto* log = ui::AcquisitionLogManager::instance();
  if (log == nullptr) return;
  log->AddRankExp(state::ReadCount("added rankExp", added.paint).value_or(0), blockName);
  log->AddRankExp(state::ReadCount("added rankExp", added.harvest).value_or(0));
}

}  // namespace

void CityBlockReplies::ApplyChangings(const Changings& changings, const Ids& sent, bool count) {
  Ids unnamed = sent;
  std::string paintedName;
  for (const auto& result : changings.blocks) {
    const bool wasSent = std::erase(unnamed, result.blockId) > 0;
    const bool isHarvest = result.harvestReward && result.harvestReward->walkStones > 0;
    CityBlock* block = blocks_.GetBlock(result.blockId);
    if (block != nullptr && isHarvest)  // starts first, so that the block's own sound yields to it
      ui::SoundSetting::PlaySound("SE_HARVEST", block->popupPosition);
    states_.SetState(result, true, false, wasSent);
    if (!result.blockPercents.empty()) {
      SetBlockPercents(result.blockPercents);
      if (result.stateNumber == StateNumber::Painted) paintedName = result.blockPercents.front().blockName;
    }
    // The block stays busy while the reward is shown.
    if (block != nullptr && result.criterionBoxReward) block->SetConnecting(true);
    if (block != nullptr && isHarvest) block->PutEnergyBall(EnergyBallManager::Kind::None);
    TellGains(blocks_.map(), result, block);
    if (count) ++(result.usedQmp > 0 ? remotePaintCount : localPaintCount);
  }
  if (changings.addedRankExps) TellRankExp(*changings.addedRankExps, paintedName);
  game_.ReflectChangings(changings);
  // Treats blocks that are missing in the answer as refused; otherwise they would stay busy forever.
  if (!unnamed.empty()) OnStateChangedFailure(unnamed);
}

// Leaves refused blocks alone until the player comes back to them; otherwise they would be requested and
// refused again without a pause.
void CityBlockReplies::OnStateChangedFailure(const Ids& uniqIds) {
  refusedIds_.insert(uniqIds.begin(), uniqIds.end());
  states_.ReadAgain(uniqIds);
}

void CityBlockReplies::ApplyBoughtPaints(const std::string& stateChangesJson) {
  const auto changings = framework::Json<Changings>::Deserialize(stateChangesJson);
  if (changings) ApplyChangings(*changings, {}, true);
}

void CityBlockReplies::SetBlockPercents(
    const std::vector<network::records::Block::BlockPercentResult>& blockPercents) {
  auto* log = ui::InformationLogManager::instance();
  bool reload = false, hasSection = false;
  std::string within;  // the name of the previous area, which lies within the current one
  for (const auto& result : blockPercents) {
    const int percent = result.afterPercent;
    const bool isSection = result.blockLevel == kSection;
    const std::string name = ui::LastBlockName(result.blockName);
    hasSection |= isSection;
    reload |= game_.blockPaints().Set(result.blockLevel, result.blockId, percent);
    const bool isWorthALine = !isSection || percent == 1 || percent == 5 || percent % 10 == 0;
    if (result.beforePercent < percent && isWorthALine && log != nullptr)
      log->AddBlockPercents(result.blockId, name, percent, within == result.blockName + '|' + name);
    within = result.blockName;
  }
  if (hasSection) selection_.UpdateAllMinimumMark();
  if (reload) states_.Refresh();
}

void CityBlockReplies::ReleaseCriterionBoxRewardConnect(const std::string& uniqId) {
  if (CityBlock* block = blocks_.GetBlock(uniqId)) block->SetConnecting(false);
}

}  // namespace field
