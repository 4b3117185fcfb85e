#include "state/game/game_work.h"

#include "engine/scene/now.h"
#include "network/records/blocks.h"
#include "network/records/spots.h"
#include "network/request/api_request.h"
#include "save/account.h"
#include "save/player_save.h"
#include "save/progress.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/bag.h"
#include "state/game/session/block_paint.h"
#include "state/game/session/circle.h"
#include "state/game/session/event_work.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/found_boxes.h"
#include "state/game/session/game_function.h"
#include "state/game/session/harvest_of_day.h"
#include "state/game/session/home_state.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/profile.h"
#include "state/game/session/range_paint.h"
#include "state/game/session/shop_offers.h"
#include "state/game/session/skins.h"
#include "state/game/session/spot_attributes.h"
#include "state/game/session/today.h"
#include "state/game/session/tutorial.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"

namespace state {

namespace records = network::records;

namespace {

bool IsPaidWithWalkStones(const std::optional<records::Block::UseRangePaintResult>& rangePaint) {
  return rangePaint && rangePaint->actual == records::Block::UseRangePaintType::WalkStone;
}

}  // namespace

struct GameWork::Session {
  Session(const masterdata::Database& tables, save::PlayerSave& save) : context{tables, save} {}

  SessionContext context;
  ReplyOrder order;
  std::unique_ptr<PlayerWork> player;
  AnnounceManager announces;
  BadgeCounts badges{context};
  Bag bag{context};
  BlockPaints blockPaints;
  FoundBoxes boxes{context, announces};
  Circle circle{context};
  FieldEfficacies efficacies{context, circle};
  EventWork events;
  GameFunction functions;
  HarvestOfDay harvest{context};
  HomeState home;
  ItemBox itemBox{context, bag};
  Notes notes{context};
  Profile profile;
  RangePaint rangePaint{context};
  ShopOffers shopOffers{context};
  Skins skins{context};
  SpotAttributes spotAttributes;
  Today today{context, profile};
  Tutorial tutorial{context};
  WalkingPoints walkingPoints{context};
  Wallet wallet{context};
};

GameWork::GameWork(const masterdata::Database& tables, save::PlayerSave& save)
    : tables_(tables), save_(save), session_(std::make_unique<Session>(tables, save)) {
  listener_ = network::ApiRequest::onReply.Add(
      [this](const records::Responses::ApiResponse& reply) { session_->bag.Apply(reply.ev); });
  network::Exchange::onOldReply.Add(*this, [this] {
    outdated() = Outdated::All();
    outdated().soon = true;
  });
}
GameWork::~GameWork() { network::ApiRequest::onReply.Remove(listener_); }

void GameWork::InitializeWork() {
  FinalizeWork();
  session_->context.isEnabled = true;
}

void GameWork::FinalizeWork() { session_ = std::make_unique<Session>(tables_, save_); }

bool GameWork::isEnabled() const { return session_->context.isEnabled; }
PlayerWork* GameWork::playerWork() const { return session_->player.get(); }
const GameConstants& GameWork::constants() const { return session_->context.constants; }
Outdated& GameWork::outdated() const { return session_->context.outdated; }

AnnounceManager& GameWork::announces() const { return session_->announces; }
BadgeCounts& GameWork::badges() const { return session_->badges; }
Bag& GameWork::bag() const { return session_->bag; }
BlockPaints& GameWork::blockPaints() const { return session_->blockPaints; }
FoundBoxes& GameWork::boxes() const { return session_->boxes; }
Circle& GameWork::circle() const { return session_->circle; }
EventWork& GameWork::events() const { return session_->events; }
FieldEfficacies& GameWork::efficacies() const { return session_->efficacies; }
GameFunction& GameWork::functions() const { return session_->functions; }
HarvestOfDay& GameWork::harvest() const { return session_->harvest; }
HomeState& GameWork::home() const { return session_->home; }
ItemBox& GameWork::itemBox() const { return session_->itemBox; }
Notes& GameWork::notes() const { return session_->notes; }
Profile& GameWork::profile() const { return session_->profile; }
RangePaint& GameWork::rangePaint() const { return session_->rangePaint; }
ShopOffers& GameWork::shopOffers() const { return session_->shopOffers; }
Skins& GameWork::skins() const { return session_->skins; }
SpotAttributes& GameWork::spotAttributes() const { return session_->spotAttributes; }
Today& GameWork::today() const { return session_->today; }
Tutorial& GameWork::tutorial() const { return session_->tutorial; }
WalkingPoints& GameWork::walkingPoints() const { return session_->walkingPoints; }
Wallet& GameWork::wallet() const { return session_->wallet; }

void GameWork::ReflectPlayer(const records::Player& player) {
  if (!isEnabled()) return;
  Session& s = *session_;
  SessionContext& reply = s.context;
  s.order.Check(reply.outdated, &Outdated::player);
  if (!s.player) {
    const std::string& id = player.id.empty() ? save_.account.playerId : player.id;
    s.player = std::make_unique<PlayerWork>(tables_, id, player.name);
    save_.progress.BelongTo(id);
    s.boxes.Begin();
  }
  if (!player.name.empty()) s.player->SetName(player.name);
  if (reply.IsThere(player.harvest.has_value(), "harvest")) s.harvest.Reflect(player.harvest);
  std::int64_t rankExp = 0;
  if (reply.ReadCount("rankExp", player.rankExp, rankExp)) ReflectRankExp(rankExp);
  s.player->skinWork = s.skins.Choose(player.skinId, s.player->skinWork);
  if (s.player->skinWork) s.skins.onWorn.Raise(*s.player->skinWork);
  s.player->predecessorMigrated = player.orvelMigrated;
  s.wallet.SetGold(player.gold);
  if (reply.IsThere(player.qmp.has_value(), "qmp")) s.walkingPoints.Reflect(player.qmp);
  s.itemBox.SetMaxInventoryCount(player.maxInventoryCount);
  reply.ReadCount("maxBlockArea", player.maxBlockArea, s.profile.maxBlockArea);
  const bool hasArea = reply.ReadCount("totalBlockArea", player.totalBlockArea, s.profile.totalBlockArea);
  const bool hasDistance =
      reply.ReadCount("totalMoveDistance", player.totalMoveDistance, s.profile.totalMoveDistance);
  if (hasArea && hasDistance) s.today.Begin();
  if (reply.IsThere(player.wow.has_value(), "wow")) s.rangePaint.Reflect(player.wow);
  if (reply.IsThere(player.noteRemain.has_value(), "noteRemain")) s.notes.Reflect(player.noteRemain);
  if (player.appeals) s.profile.appeals = *player.appeals;
}

// Applies what an action on the map has changed. Anything that the reply leaves out is requested again.
void GameWork::ReflectChangings(const records::Block::StateChangingsResponse& changings) {
  if (!isEnabled()) return;
  Session& s = *session_;
  std::vector<FoundBox> boxes;
  for (const auto& block : changings.blocks) {
    if (block.criterionBoxReward) boxes.push_back({block.blockId, *block.criterionBoxReward});
  }
  s.boxes.Add(boxes);
  s.badges.Reflect(changings.badge);
  s.announces.EnqueueBlockBonus(changings.blockBonuses);
  s.context.outdated.player |= !changings.playerUpdates;
  if (changings.playerUpdates) ReflectPlayerUpdates(*changings.playerUpdates, changings.fieldEfficacies);
  s.wallet.ReflectWalkStone(changings.walkStone);
  ReportWalkStones(changings);
}

void GameWork::ReflectRangePaint(const records::Block::RangePaintResponse& paint) {
  if (!isEnabled()) return;
  Session& s = *session_;
  if (paint.playerUpdates) {
    s.rangePaint.Reflect(paint.playerUpdates->wow);
    s.context.outdated.player = s.context.outdated.badgeCount = true;  // both depend on the painted blocks
    s.blockPaints.onOutdated.Raise();
  }
  s.announces.EnqueueBlockBonus(paint.blockBonuses);
  if (paint.walkStone) s.wallet.ReflectWalkStone(paint.walkStone);
  if (IsPaidWithWalkStones(paint.useWowResult)) ReportSpent("happy", paint.walkStone);
}

void GameWork::ReflectCheckin(const records::Spots::SpotsCheckinResponse& checkin) {
  if (!isEnabled()) return;
  onCheckin.Raise(checkin.id, checkin.checkinCount);
  for (const auto& attribute : checkin.attributes) session_->spotAttributes.Update(attribute);
  if (checkin.badge) session_->badges.Reflect(checkin.badge);
}

void GameWork::ReportSpent(const std::string& onWhat, const std::optional<records::WalkStone>& walkStone) {
  if (walkStone && walkStone->spend > 0) onWalkStonesSpent.Raise(onWhat, walkStone->spend);
}

// Reports the walk stones that a harvest has brought, and those that were spent. A new rank reports its own.
void GameWork::ReportWalkStones(const records::Block::StateChangingsResponse& changings) {
  std::int64_t harvested = 0;
  for (const auto& block : changings.blocks) {
    if (block.harvestReward) harvested += block.harvestReward->walkStones;
  }
  if (harvested > 0) onWalkStonesEarned.Raise("harvest", harvested);
  if (IsPaidWithWalkStones(changings.useWowResult)) ReportSpent("happy", changings.walkStone);
}

void GameWork::ReflectPlayerUpdates(
    const records::Block::PlayerUpdates& updates,
    const std::optional<std::vector<records::FieldEfficacy>>& fieldEfficacies) {
  if (!isEnabled()) return;
  Session& s = *session_;
  SessionContext& reply = s.context;
  s.order.Check(reply.outdated, &Outdated::player);
  if (reply.IsThere(updates.harvest.has_value(), "harvest")) s.harvest.Reflect(updates.harvest);
  std::int64_t rankExp = 0;
  if (reply.ReadCount("rankExp", updates.rankExp, rankExp)) ReflectRankExp(rankExp);
  if (reply.IsThere(updates.wow.has_value(), "wow")) s.rangePaint.Reflect(updates.wow);
  if (reply.IsThere(updates.qmp.has_value(), "qmp")) s.walkingPoints.Reflect(updates.qmp);
  reply.ReadCount("maxBlockArea", updates.maxBlockArea, s.profile.maxBlockArea);
  reply.ReadCount("totalBlockArea", updates.totalBlockArea, s.profile.totalBlockArea);
  s.efficacies.Reflect(fieldEfficacies);
}

void GameWork::ReflectRankExp(std::int64_t rankExp) {
  Session& s = *session_;
  if (!s.player) return;
  const bool isNews = s.player->hasRank();
  const std::int32_t oldRank = s.player->rank();
  if (!s.player->SetRankExp(rankExp)) return;

  const std::int32_t rank = s.player->rank();
  s.walkingPoints.SetMax(s.player->maxWalkingPoints());
  s.circle.SetRank(s.player->playerCircleRadius(), s.player->convenientFunctionEnabled());
  save_.progress.SetPlayerRank(rank);
  const auto opened = s.functions.SetPlayerRank(rank);
  // Ranks reached while the game is closed, or just before it ends, are celebrated at the next start.
  const std::int32_t celebrated = save_.progress.celebratedRank().value_or(rank);
  if (isNews) {
    s.announces.Enqueue(RankupAnnounce{oldRank, rank});
    for (const GameFunction::Type type : opened) s.announces.Enqueue(GameFunctionAnnounce{type});
    std::int64_t walkStones = 0;
    for (std::int32_t reached = oldRank + 1; reached <= rank; ++reached) {
      if (const auto row = tables_.GetPlayerRank(reached)) walkStones += row->walkStone;
    }
    if (walkStones > 0) onWalkStonesEarned.Raise("rank_up", walkStones);
  } else if (celebrated < rank) {
    s.announces.Enqueue(RankupAnnounce{celebrated, rank});
  } else {
    save_.progress.SetCelebratedRank(rank);
  }
  onRankReached.Raise(rank, isNews);
}

void GameWork::ReflectSpeed(const records::Spots::Speed& speed) {
  if (!isEnabled()) return;
  session_->walkingPoints.ReflectCurrent(speed.qmp);
  const auto before = session_->profile.totalMoveDistance;
  session_->context.ReadCount("totalMoveDistance", speed.totalMoveDistance,
                              session_->profile.totalMoveDistance);
  std::int64_t today = 0;
  if (session_->context.ReadCount("todayMoveDistance", speed.todayMoveDistance, today))
    session_->today.SetMoveDistance(today);
  session_->announces.EnqueueBlockBonus(speed.blockBonuses);
  // A walk over painted blocks may have brought the rest of their experience, and with it a new rank, which
  // brings walk stones.
  std::int64_t rankExp = 0;
  if (session_->context.ReadCount("rankExp", speed.rankExp, rankExp) && session_->player &&
      rankExp > session_->player->rankExp()) {
    ReflectRankExp(rankExp);
    outdated() = Outdated::All();
    outdated().soon = true;
  }
  // The report comes every minute, mostly without news: open lists and shops needn't change then.
  const bool hasWalked = session_->profile.totalMoveDistance != before;
  if (hasWalked) session_->badges.Fetch(nullptr);  // the steps may have reached a goal
  if (speed.addedQmp > 0 || hasWalked) onRefreshed.Raise();
}

void GameWork::Update() {
  constexpr double kPause = 3;  // seconds between two requests for the player package
  session_->efficacies.UpdateTime();
  session_->today.Update();
  const double now = engine::RealTime();
  if (!outdated().soon || playerWork() == nullptr || now < nextPackage_) return;
  nextPackage_ = now + kPause;
  GetPlayerPackage(nullptr);
}

}  // namespace state
