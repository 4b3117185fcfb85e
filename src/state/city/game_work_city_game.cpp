#include "state/city/game_work_city_game.h"

#include "field/city/city_block_manager.h"
#include "framework/objects/call.h"
#include "state/game/game_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"

namespace App::Field::Maps {

using Fwk::Core::Call;
using Work::GameWork;
using Work::hooks;
namespace Entity = Network::Entity;

namespace {

GameWork& Game() { return *engine::Ref<GameWork>(GameWork::instance()); }

}  // namespace

void GameWorkCityGame::Connect(std::function<bool()> enableGame) {
  CityBlockManager::game = std::make_shared<GameWorkCityGame>(std::move(enableGame));
  hooks.refreshCityBlocks = [] {
    if (auto* blocks = CityBlockManager::instance()) blocks->Refresh();
  };
  hooks.applyReservedPaints = [](const std::string& json) {
    if (auto* blocks = CityBlockManager::instance()) blocks->SetPaintReservedSuccessResult(json);
  };
}

int GameWorkCityGame::harvestNextTime() const { return Game().constants().harvestNextTime; }

bool GameWorkCityGame::harvestEnabled() const {
  const Work::PlayerWork* player = Game().playerWork();
  return player != nullptr && player->harvestEnabled();
}

bool GameWorkCityGame::isAutoPaint() const {
  return Game().ContainsEfficacyKind(static_cast<int>(Data::EfficacyKind::AutoPaint));
}

bool GameWorkCityGame::dispMinimumCityBlock() const { return Game().DispMinimumCityBlock; }
int GameWorkCityGame::qmp() const { return static_cast<int>(Game().qmp()); }
int GameWorkCityGame::maxQmp() const { return static_cast<int>(Game().maxQmp()); }

std::optional<int> GameWorkCityGame::GetSectionPaintPercent(const std::string& sectionId) const {
  const auto percent = Game().GetBlockPaintPercent(Work::BlockPaints::kSection, sectionId);
  return percent && percent->valid ? std::optional(percent->percent) : std::nullopt;
}

bool GameWorkCityGame::AddBlockPaintPercent(int blockLevel, const std::string& blockId, int percent) {
  return Game().AddBlockPaintPercent(blockLevel, blockId, percent);
}

void GameWorkCityGame::ReflectPlayerUpdates(const Entity::Block::PlayerUpdates& playerUpdates,
                                            const Efficacies& fieldEfficacies) {
  Game().ReflectPlayerUpdates(playerUpdates, fieldEfficacies);
}
void GameWorkCityGame::ReflectSpeed(const Entity::Spots::Speed& speed) { Game().ReflectSpeed(speed); }
// The reply to a range paint: what its blocks bring follows.
void GameWorkCityGame::ReflectWow(const Entity::Wow& wow) {
  Game().ReflectWow(wow);
  Game().SetUpdateRequestOfPlayer();
}
void GameWorkCityGame::ReflectWalkStone(const Entity::WalkStone& walkStone) {
  Game().ReflectWalkStone(walkStone);
}
void GameWorkCityGame::ReflectBadgeCount(const Entity::BadgeCountResult& badge) {
  Game().ReflectBadgeCount(badge);
}
void GameWorkCityGame::EnqueueBlockBonusAnnounce(const std::vector<Entity::BlockBonus>& blockBonuses) {
  Game().EnqueueBlockBonusAnnounce(blockBonuses);
}
void GameWorkCityGame::EnqueueCriterionBoxRewardAnnounce(const std::string& blockId,
                                                         const Entity::Block::Reward& reward) {
  Game().EnqueueCriterionBoxRewardAnnounce(blockId, reward);
}

void GameWorkCityGame::LogRankExp(const Entity::Block::AddedRankExps& added, const std::string& blockName) {
  const auto log = [](const std::string& text, const std::string& name) {
    const auto rankExp = Work::ReadCount("added rankExp", text).value_or(0);
    if (rankExp != 0) Call(hooks.noticeRankExp, rankExp, name);
  };
  log(added.paint, blockName);
  log(added.harvest, "");
}
void GameWorkCityGame::LogBlockPercent(const std::string& blockName, int percent) {
  Call(hooks.noticeBlockPercent, blockName, percent);
}
void GameWorkCityGame::LogHarvest(int walkStones) { Call(hooks.noticeWalkStones, walkStones); }
void GameWorkCityGame::LogUsedQmp(int usedQmp) { Call(hooks.noticeUsedQmp, usedQmp); }
void GameWorkCityGame::LogRemoteShortageQmp() { Call(hooks.noticeRemoteShortageQmp); }

// Closes a reply: what it has left out is fetched anew. Of the walk stones, what was earned beyond the
// harvests came with a new rank.
void GameWorkCityGame::LogWalkStones(const Entity::Block::StateChangingsResponse& changings) {
  if (!changings.playerUpdates) Game().SetUpdateRequestOfPlayer();
  if (!changings.badge) Game().SetUpdateRequestOfBadgeCount();
  if (!changings.walkStone) return Game().SetUpdateRequestOfWalkStone();
  const std::int64_t earned = changings.walkStone->earned, spent = changings.walkStone->spend;
  std::int64_t harvested = 0;
  for (const auto& block : changings.blocks) {
    if (earned > 0 && block.harvestReward) harvested += block.harvestReward->walkStones;
  }
  if (harvested > 0) Call(hooks.earnedWalkStones, "harvest", harvested);
  if (earned > harvested) Call(hooks.earnedWalkStones, "rank_up", earned - harvested);
  const bool paidWow =
      changings.useWowResult && changings.useWowResult->actual == Entity::Block::UseWowType::WalkStone;
  if (spent > 0 && paidWow) Call(hooks.spentWalkStones, "happy", spent);
}
void GameWorkCityGame::LogSpentWalkStones(const char* onWhat, int walkStones) {
  Call(hooks.spentWalkStones, onWhat, walkStones);
}
void GameWorkCityGame::LogCheckinSpot(const std::string& spotId, int checkinCount) {
  Call(hooks.checkedIn, spotId, checkinCount);
}

}  // namespace App::Field::Maps
