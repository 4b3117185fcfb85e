#include "field/city/city_block_replies.h"

#include <algorithm>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "field/city/city_block_states.h"
#include "field/city/city_game.h"
#include "field/effects/popup_label_manager.h"
#include "framework/records/json.h"

namespace field {

using network::records::Block::StateNumber;

namespace {

constexpr int kSection = 2;  // level of a block

// The last of the names that a block's name lists: that of the block itself.
std::string OwnName(const std::string& blockName) {
  const std::string names = blockName.substr(0, blockName.find_last_not_of('|') + 1);
  return names.empty() ? blockName : names.substr(names.rfind('|') + 1);
}

// False where nobody sees the number rise from its block.
bool PopUp(const CityBlock* block, PopupLabelManager::Kind kind, int value) {
  return block != nullptr && PopupLabelManager::Add(kind, value, block->popupPosition);
}

}  // namespace

void CityBlockReplies::ApplyChangings(const Changings& changings, const Ids& sent, bool count) {
  Ids unnamed = sent;
  std::string paintedName;
  for (const auto& result : changings.blocks) {
    const bool wasSent = std::erase(unnamed, result.blockId) > 0;
    m_States.SetState(result, true, false, wasSent);
    if (!result.blockPercents.empty()) {
      SetBlockPercents(result.blockPercents);
      if (result.stateNumber == StateNumber::Painted)
        paintedName = OwnName(result.blockPercents.front().blockName);
    }
    CityBlock* block = m_Blocks.GetBlock(result.blockId);
    if (result.criterionBoxReward) {
      if (block != nullptr) block->SetConnecting(true);  // while the reward is shown
      CityBlockManager::game->EnqueueCriterionBoxRewardAnnounce(result.blockId, *result.criterionBoxReward);
    }
    if (result.harvestReward && result.harvestReward->walkStones > 0) {
      const int walkStones = result.harvestReward->walkStones;
      if (block != nullptr) block->PutEnergyBall(EnergyBallManager::Kind::None);
      if (!PopUp(block, PopupLabelManager::Kind::WalkStones, walkStones))
        CityBlockManager::game->LogHarvest(walkStones);
    }
    if (result.usedQmp > 0 && !PopUp(block, PopupLabelManager::Kind::WalkingPoints, -result.usedQmp))
      CityBlockManager::game->LogUsedWalkingPoints(result.usedQmp);
    if (count) ++(result.usedQmp > 0 ? remotePaintCount : localPaintCount);
  }
  if (changings.badge) CityBlockManager::game->ReflectBadgeCount(*changings.badge);
  if (!changings.blockBonuses.empty())
    CityBlockManager::game->EnqueueBlockBonusAnnounce(changings.blockBonuses);
  if (changings.addedRankExps) CityBlockManager::game->LogRankExp(*changings.addedRankExps, paintedName);
  if (changings.playerUpdates)
    CityBlockManager::game->ReflectPlayerUpdates(*changings.playerUpdates, changings.fieldEfficacies);
  if (changings.walkStone) CityBlockManager::game->ReflectWalkStone(*changings.walkStone);
  CityBlockManager::game->LogWalkStones(changings);
  // A block that the answer leaves out would stay busy for ever.
  if (!unnamed.empty()) OnStateChangedFailure(unnamed);
}

// A refused block is left in peace until the player comes back to it: asked again at once, it would be
// refused in every round trip.
void CityBlockReplies::OnStateChangedFailure(const Ids& uniqIds) {
  m_RefusedIds.insert(uniqIds.begin(), uniqIds.end());
  m_States.ReadAgain(uniqIds);
}

void CityBlockReplies::SetPaintReservedSuccessResult(const std::string& stateChangesJson) {
  const auto changings = framework::Json<Changings>::Deserialize(stateChangesJson);
  if (changings) ApplyChangings(*changings, {}, true);
}

void CityBlockReplies::SetBlockPercents(
    const std::vector<network::records::Block::BlockPercentResult>& blockPercents) {
  bool reload = false, hasSection = false;
  for (const auto& result : blockPercents) {
    const int percent = result.afterPercent;
    const bool isSection = result.blockLevel == kSection;
    hasSection |= isSection;
    reload |=
        CityBlockManager::game->AddBlockPaintPercent(result.blockLevel, result.blockId, percent) && isSection;
    const bool isWorthALine = !isSection || percent == 1 || percent == 5 || percent % 10 == 0;
    if (result.beforePercent < percent && isWorthALine)
      CityBlockManager::game->LogBlockPercent(OwnName(result.blockName), percent);
  }
  if (hasSection) m_Selection.UpdateAllMinimumMark();
  if (reload) m_States.Refresh();
}

void CityBlockReplies::ReleaseCriterionBoxRewardConnect(const std::string& uniqId) {
  if (CityBlock* block = m_Blocks.GetBlock(uniqId)) block->SetConnecting(false);
}

}  // namespace field
