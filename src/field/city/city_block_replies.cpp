// What the server answers to a visit, a tap or a paint: new states, rewards, and the player's new values.

#include <algorithm>

#include "field/blocks/block_effects.h"
#include "field/city/city_block_manager.h"
#include "framework/records/json.h"

namespace App::Field::Maps {

using Network::Entity::Block::StateNumber;

namespace {

constexpr int kSection = 2;  // level of a block

// The last of the names that a block's name lists: that of the block itself.
std::string OwnName(const std::string& blockName) {
  const std::string names = blockName.substr(0, blockName.find_last_not_of('|') + 1);
  return names.empty() ? blockName : names.substr(names.rfind('|') + 1);
}

}  // namespace

void CityBlockManager::ApplyChangings(const Changings& changings, const Ids& sent, bool count) {
  Ids unnamed = sent;
  std::string paintedName;
  for (const auto& result : changings.blocks) {
    const bool wasSent = std::erase(unnamed, result.blockId) > 0;
    SetState(result, true, false, wasSent);
    if (!result.blockPercents.empty()) {
      SetBlockPercents(result.blockPercents);
      if (result.stateNumber == StateNumber::Painted)
        paintedName = OwnName(result.blockPercents.front().blockName);
    }
    if (result.criterionBoxReward) {
      if (CityBlock* block = GetBlock(result.blockId))
        block->SetConnecting(true);  // while the reward is shown
      game->EnqueueCriterionBoxRewardAnnounce(result.blockId, *result.criterionBoxReward);
    }
    if (result.harvestReward && result.harvestReward->walkStones > 0) {
      if (CityBlock* block = GetBlock(result.blockId)) block->PutEnergyBall(0);
      game->LogHarvest(result.harvestReward->walkStones);
    }
    if (result.usedQmp > 0) game->LogUsedQmp(result.usedQmp);
    if (count) ++(result.usedQmp > 0 ? remotePaintCount : localPaintCount);
  }
  if (changings.badge) game->ReflectBadgeCount(*changings.badge);
  if (!changings.blockBonuses.empty()) game->EnqueueBlockBonusAnnounce(changings.blockBonuses);
  if (changings.addedRankExps) game->LogRankExp(*changings.addedRankExps, paintedName);
  if (changings.playerUpdates)
    game->ReflectPlayerUpdates(*changings.playerUpdates, changings.fieldEfficacies);
  if (changings.walkStone) game->ReflectWalkStone(*changings.walkStone);
  game->LogWalkStones(changings);
  // A block that the answer leaves out would stay busy for ever.
  if (!unnamed.empty()) OnStateChangedFailure(unnamed);
}

// A refused block is left in peace until the player comes back to it: asked again at once, it would be
// refused in every round trip.
void CityBlockManager::OnStateChangedFailure(const Ids& uniqIds) {
  m_RefusedIds.insert(uniqIds.begin(), uniqIds.end());
  ReadAgain(uniqIds);
}

void CityBlockManager::ReadAgain(const Ids& uniqIds) {
  if (!isGameOn()) return;
  CityBlockUpdater::GetStates(uniqIds,
                              Fwk::Core::WhileAlive(*this,
                                                    [this](const CityBlockUpdater::States& states) {
                                                      for (const auto& state : states)
                                                        OnStateChangedCommon(state, false);
                                                    }),
                              false);
}

void CityBlockManager::SetPaintReservedSuccessResult(const std::string& stateChangesJson) {
  const auto changings = Fwk::Core::Json<Changings>::Deserialize(stateChangesJson);
  if (changings) ApplyChangings(*changings, {}, true);
}

void CityBlockManager::SetBlockPercents(
    const std::vector<Network::Entity::Block::BlockPercentResult>& blockPercents) {
  bool reload = false, hasSection = false;
  for (const auto& result : blockPercents) {
    const int percent = result.afterPercent;
    const bool isSection = result.blockLevel == kSection;
    hasSection |= isSection;
    reload |= game->AddBlockPaintPercent(result.blockLevel, result.blockId, percent) && isSection;
    if (isSection && percent > 0) Fwk::Core::Call(BlockEffects::Current().addSectionBlock, result.blockId);
    const bool isWorthALine = !isSection || percent == 1 || percent == 5 || percent % 10 == 0;
    if (result.beforePercent < percent && isWorthALine)
      game->LogBlockPercent(OwnName(result.blockName), percent);
  }
  if (hasSection) UpdateAllMinimumMark();
  if (reload) Refresh();
}

void CityBlockManager::ReleaseCriterionBoxRewardConnect(const std::string& uniqId) {
  if (CityBlock* block = GetBlock(uniqId)) block->SetConnecting(false);
}

}  // namespace App::Field::Maps
