/*
 * Connects the city map and the game state in both directions. The methods of GameWorkCityGame
 * pass questions and replies from the map on to the parts of GameWork, or to the hooks for notices
 * and statistics; the functions put into hooks.map let the state act on the map. Nothing is cached
 * here: the game and the map's managers are looked up at each call. What a reply doesn't contain
 * is marked in the update request, to be fetched later.
 */
#include "wiring/city/game_work_city_game.h"

#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_states.h"
#include "field/entities/character_object_manager.h"
#include "field/regions/region_block_manager.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/home_state.h"
#include "state/game/session/range_paint.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"

namespace wiring {

using state::GameWork;
using state::hooks;
namespace records = network::records;

namespace {

GameWork& Game() { return *engine::Ref<GameWork>(GameWork::instance()); }

// Of all regions that are known.
void AskForShares() {
  // Both ends are included. Each level has its own manager, and a level without a manager or
  // without known ids is skipped, so no empty request is made.
  for (int level = state::BlockPaints::kSection; level <= state::BlockPaints::kCountry; ++level) {
    const auto ids = Game().blockPaints().Ids(level);
    auto* regions = field::RegionBlockManager::Of(level);
    if (regions != nullptr && !ids.empty()) regions->BatchFinish(ids);
  }
}

void FinishBatchPaint() {
  // Goes through the hook that Connect has set, which does nothing while there is no city map. The
  // shares are asked for in either case.
  hooks.map.refreshCityBlocks();
  AskForShares();
}

}  // namespace

void GameWorkCityGame::Connect(std::function<bool()> enableGame) {
  // Replaces the game that the city map has used so far. The function is moved into the new
  // object, so enableGame is empty from here on.
  field::CityBlockManager::game = std::make_shared<GameWorkCityGame>(std::move(enableGame));
  // Assigns the whole struct, so a hook of the map that isn't named here falls back to its
  // default. The lambdas capture nothing and look up the instance when they are called, so Connect
  // can run before the city map exists, and the map may come and go afterwards.
  hooks.map = {.refreshCityBlocks =
                   [] {
                     if (auto* blocks = field::CityBlockManager::instance()) blocks->states().Refresh();
                   },
               .finishBatchPaint = FinishBatchPaint,
               .applyReservedPaints =
                   [](const std::string& json) {
                     if (auto* blocks = field::CityBlockManager::instance())
                       blocks->replies().SetPaintReservedSuccessResult(json);
                   },
               .dressPlayer =
                   [](const std::string& playerId, int prefabId) {
                     // Either the manager or the character can be missing, for example if the
                     // player isn't on the map. The call then has no effect.
                     const auto* characters = field::CharacterObjectManager::instance();
                     auto* character = characters != nullptr ? characters->Get(playerId) : nullptr;
                     if (character != nullptr) character->Dress(prefabId);
                   }};
}

int GameWorkCityGame::harvestNextTime() const { return Game().constants().harvestNextTime; }

bool GameWorkCityGame::harvestEnabled() const {
  const state::PlayerWork* player = Game().playerWork();
  // Without a player, harvesting counts as disabled.
  return player != nullptr && player->harvestEnabled();
}

bool GameWorkCityGame::isAutoPaint() const {
  return Game().efficacies().ContainsEfficacyKind(static_cast<int>(masterdata::EfficacyKind::AutoPaint));
}

bool GameWorkCityGame::dispMinimumCityBlock() const { return Game().home().DispMinimumCityBlock; }
int GameWorkCityGame::qmp() const { return static_cast<int>(Game().walkingPoints().current()); }
int GameWorkCityGame::maxQmp() const { return static_cast<int>(Game().walkingPoints().max()); }

std::optional<int> GameWorkCityGame::GetSectionPaintPercent(const std::string& sectionId) const {
  const auto* percent = Game().blockPaints().Find(state::BlockPaints::kSection, sectionId);
  // There are two ways to have no percentage: the section has no entry, or its entry holds no
  // value yet. Both give nullopt, so callers can't tell them apart, and neither is reported as 0.
  return percent != nullptr ? *percent : std::nullopt;
}

bool GameWorkCityGame::AddBlockPaintPercent(int blockLevel, const std::string& blockId, int percent) {
  return Game().blockPaints().Set(blockLevel, blockId, percent);
}

void GameWorkCityGame::ReflectPlayerUpdates(const records::Block::PlayerUpdates& playerUpdates,
                                            const Efficacies& fieldEfficacies) {
  Game().ReflectPlayerUpdates(playerUpdates, fieldEfficacies);
}
void GameWorkCityGame::ReflectSpeed(const records::Spots::Speed& speed) { Game().ReflectSpeed(speed); }
// The reply to a range paint: what its blocks bring follows.
void GameWorkCityGame::ReflectRangePaint(const records::Wow& wow) {
  Game().rangePaint().Reflect(wow);
  // Sets just these two flags and leaves the others as they are, so that requests made elsewhere
  // aren't lost.
  Game().GetUpdateRequest().player = Game().GetUpdateRequest().badgeCount = true;
  AskForShares();
}
void GameWorkCityGame::ReflectWalkStone(const records::WalkStone& walkStone) {
  Game().wallet().ReflectWalkStone(walkStone);
}
void GameWorkCityGame::ReflectBadgeCount(const records::BadgeCountResult& badge) {
  Game().badges().Reflect(badge);
}
void GameWorkCityGame::EnqueueBlockBonusAnnounce(const std::vector<records::BlockBonus>& blockBonuses) {
  Game().announces().EnqueueBlockBonus(blockBonuses);
}
void GameWorkCityGame::EnqueueCriterionBoxRewardAnnounce(const std::string& blockId,
                                                         const records::Block::Reward& reward) {
  Game().announces().EnqueueCriterionBoxReward(blockId, reward);
}

void GameWorkCityGame::LogRankExp(const records::Block::AddedRankExps& added, const std::string& blockName) {
  const auto log = [](const std::string& text, const std::string& name) {
    // The counts arrive as text. One that can't be read is treated like 0, and 0 gives no notice.
    const auto rankExp = state::ReadCount("added rankExp", text).value_or(0);
    if (rankExp != 0) hooks.notices.rankExp(rankExp, name);
  };
  log(added.paint, blockName);
  // The empty name sets this notice apart from the one for painting, which names the block.
  log(added.harvest, "");
}
void GameWorkCityGame::LogBlockPercent(const std::string& blockName, int percent) {
  hooks.notices.blockPercent(blockName, percent);
}
void GameWorkCityGame::LogHarvest(int walkStones) { hooks.notices.walkStones(walkStones); }
void GameWorkCityGame::LogUsedWalkingPoints(int usedQmp) { hooks.notices.usedWalkingPoints(usedQmp); }
void GameWorkCityGame::LogRemoteShortageWalkingPoints() { hooks.notices.remoteShortage(); }

// Closes a reply: what it has left out is fetched anew. Of the walk stones, what was earned beyond the
// harvests came with a new rank.
void GameWorkCityGame::LogWalkStones(const records::Block::StateChangingsResponse& changings) {
  state::UpdateRequest& request = Game().GetUpdateRequest();
  // The |= keeps a flag that is already set, for example by ReflectRangePaint; a plain assignment
  // would clear it whenever this reply contains the part.
  request.player |= !changings.playerUpdates;
  request.badgeCount |= !changings.badge;
  request.walkStone |= !changings.walkStone;
  // The flags have to be set before this return, as a reply without walk stones still needs them.
  if (!changings.walkStone) return;
  const std::int64_t earned = changings.walkStone->earned, spent = changings.walkStone->spend;
  std::int64_t harvested = 0;
  for (const auto& block : changings.blocks) {
    // Counts harvests only if the reply has earned something in total. With earned at 0, harvested
    // stays 0 as well, and neither line below is sent.
    if (earned > 0 && block.harvestReward) harvested += block.harvestReward->walkStones;
  }
  if (harvested > 0) hooks.statistics.earnedWalkStones("harvest", harvested);
  // If 50 were earned and two blocks gave 20 and 10, then 30 go to the harvest and 20 to the new
  // rank. If the harvests make up the whole sum, no line for a rank is sent.
  if (earned > harvested) hooks.statistics.earnedWalkStones("rank_up", earned - harvested);
  // Goes by the way of payment that the reply names. Walk stones spent without such a range paint
  // aren't reported here; LogSpentWalkStones takes its reason from the caller.
  const bool paidWow = changings.useWowResult &&
                       changings.useWowResult->actual == records::Block::UseRangePaintType::WalkStone;
  if (spent > 0 && paidWow) hooks.statistics.spentWalkStones("happy", spent);
}
void GameWorkCityGame::LogSpentWalkStones(const char* onWhat, int walkStones) {
  hooks.statistics.spentWalkStones(onWhat, walkStones);
}
void GameWorkCityGame::LogCheckinSpot(const std::string& spotId, int checkinCount) {
  hooks.statistics.checkinSpot(spotId, checkinCount);
}

}  // namespace wiring
