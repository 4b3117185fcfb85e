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
    : m_Tables(tables), m_Save(save), m_Session(std::make_unique<Session>(tables, save)) {
  m_Listener = network::ApiRequest::onReply.Add(
      [this](const records::Responses::ApiResponse& reply) { m_Session->bag.Apply(reply.ev); });
  network::Exchange::onOldReply.Add(*this, [this] { GetUpdateRequest() = {.soon = true}; });
}
GameWork::~GameWork() { network::ApiRequest::onReply.Remove(m_Listener); }

void GameWork::InitializeWork() {
  FinalizeWork();
  m_Session->context.isEnabled = true;
}

void GameWork::FinalizeWork() { m_Session = std::make_unique<Session>(m_Tables, m_Save); }

bool GameWork::isEnabled() const { return m_Session->context.isEnabled; }
PlayerWork* GameWork::playerWork() const { return m_Session->player.get(); }
const GameConstants& GameWork::constants() const { return m_Session->context.constants; }
UpdateRequest& GameWork::GetUpdateRequest() const { return m_Session->context.updateRequest; }

AnnounceManager& GameWork::announces() const { return m_Session->announces; }
BadgeCounts& GameWork::badges() const { return m_Session->badges; }
Bag& GameWork::bag() const { return m_Session->bag; }
BlockPaints& GameWork::blockPaints() const { return m_Session->blockPaints; }
FoundBoxes& GameWork::boxes() const { return m_Session->boxes; }
Circle& GameWork::circle() const { return m_Session->circle; }
EventWork& GameWork::events() const { return m_Session->events; }
FieldEfficacies& GameWork::efficacies() const { return m_Session->efficacies; }
GameFunction& GameWork::functions() const { return m_Session->functions; }
HarvestOfDay& GameWork::harvest() const { return m_Session->harvest; }
HomeState& GameWork::home() const { return m_Session->home; }
ItemBox& GameWork::itemBox() const { return m_Session->itemBox; }
Notes& GameWork::notes() const { return m_Session->notes; }
Profile& GameWork::profile() const { return m_Session->profile; }
RangePaint& GameWork::rangePaint() const { return m_Session->rangePaint; }
ShopOffers& GameWork::shopOffers() const { return m_Session->shopOffers; }
Skins& GameWork::skins() const { return m_Session->skins; }
SpotAttributes& GameWork::spotAttributes() const { return m_Session->spotAttributes; }
Today& GameWork::today() const { return m_Session->today; }
Tutorial& GameWork::tutorial() const { return m_Session->tutorial; }
WalkingPoints& GameWork::walkingPoints() const { return m_Session->walkingPoints; }
Wallet& GameWork::wallet() const { return m_Session->wallet; }

void GameWork::ReflectPlayer(const records::Player& player) {
  if (!isEnabled()) return;
  Session& s = *m_Session;
  SessionContext& reply = s.context;
  s.order.Check(reply.updateRequest, &UpdateRequest::player);
  if (!s.player) {
    const std::string& id = player.id.empty() ? m_Save.account.playerId : player.id;
    s.player = std::make_unique<PlayerWork>(m_Tables, id, player.name);
    m_Save.progress.BelongTo(id);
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

// What it has left out is fetched anew.
void GameWork::ReflectChangings(const records::Block::StateChangingsResponse& changings) {
  if (!isEnabled()) return;
  Session& s = *m_Session;
  std::vector<FoundBox> boxes;
  for (const auto& block : changings.blocks) {
    if (block.criterionBoxReward) boxes.push_back({block.blockId, *block.criterionBoxReward});
  }
  s.boxes.Add(boxes);
  s.badges.Reflect(changings.badge);
  s.announces.EnqueueBlockBonus(changings.blockBonuses);
  s.context.updateRequest.player |= !changings.playerUpdates;
  if (changings.playerUpdates) ReflectPlayerUpdates(*changings.playerUpdates, changings.fieldEfficacies);
  s.wallet.ReflectWalkStone(changings.walkStone);
  ReportWalkStones(changings);
}

void GameWork::ReflectRangePaint(const records::Block::RangePaintResponse& paint) {
  if (!isEnabled()) return;
  Session& s = *m_Session;
  if (paint.playerUpdates) {
    s.rangePaint.Reflect(paint.playerUpdates->wow);
    s.context.updateRequest.player = s.context.updateRequest.badgeCount = true;  // what its blocks bring
    s.blockPaints.onOutdated.Raise();
  }
  s.announces.EnqueueBlockBonus(paint.blockBonuses);
  if (paint.walkStone) s.wallet.ReflectWalkStone(paint.walkStone);
  if (IsPaidWithWalkStones(paint.useWowResult)) ReportSpent("happy", paint.walkStone);
}

void GameWork::ReflectCheckin(const records::Spots::SpotsCheckinResponse& checkin) {
  if (!isEnabled()) return;
  onCheckin.Raise(checkin.id, checkin.checkinCount);
  for (const auto& attribute : checkin.attributes) m_Session->spotAttributes.Update(attribute);
  if (checkin.badge) m_Session->badges.Reflect(checkin.badge);
}

void GameWork::ReportSpent(const std::string& onWhat, const std::optional<records::WalkStone>& walkStone) {
  if (walkStone && walkStone->spend > 0) onWalkStonesSpent.Raise(onWhat, walkStone->spend);
}

// What was earned beyond the harvests came with a new rank.
void GameWork::ReportWalkStones(const records::Block::StateChangingsResponse& changings) {
  if (!changings.walkStone) return;
  const std::int64_t earned = changings.walkStone->earned;
  std::int64_t harvested = 0;
  for (const auto& block : changings.blocks) {
    if (earned > 0 && block.harvestReward) harvested += block.harvestReward->walkStones;
  }
  if (harvested > 0) onWalkStonesEarned.Raise("harvest", harvested);
  if (earned > harvested) onWalkStonesEarned.Raise("rank_up", earned - harvested);
  if (IsPaidWithWalkStones(changings.useWowResult)) ReportSpent("happy", changings.walkStone);
}

void GameWork::ReflectPlayerUpdates(
    const records::Block::PlayerUpdates& updates,
    const std::optional<std::vector<records::FieldEfficacy>>& fieldEfficacies) {
  if (!isEnabled()) return;
  Session& s = *m_Session;
  SessionContext& reply = s.context;
  s.order.Check(reply.updateRequest, &UpdateRequest::player);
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
  Session& s = *m_Session;
  if (!s.player) return;
  const bool isNews = s.player->hasRank();
  const std::int32_t oldRank = s.player->rank();
  const std::int64_t oldRankExp = s.player->rankExp();
  if (!s.player->SetRankExp(rankExp)) return;

  const std::int32_t rank = s.player->rank();
  s.walkingPoints.SetMax(s.player->maxWalkingPoints());
  s.circle.SetRank(s.player->playerCircleRadius(), s.player->convenientFunctionEnabled());
  m_Save.progress.SetPlayerRank(rank);
  const auto opened = s.functions.SetPlayerRank(rank);
  // Ranks reached while the game is closed, or just before it ends, are celebrated at the next start.
  const std::int32_t celebrated = m_Save.progress.celebratedRank().value_or(rank);
  if (isNews) {
    s.announces.Enqueue(RankupAnnounce{oldRank, rank, oldRankExp, rankExp});
    for (const GameFunction::Type type : opened) s.announces.Enqueue(GameFunctionAnnounce{type});
  } else if (celebrated < rank) {
    s.announces.Enqueue(RankupAnnounce{celebrated, rank, rankExp, rankExp});
  } else {
    m_Save.progress.SetCelebratedRank(rank);
  }
  onRankReached.Raise(rank, isNews);
}

void GameWork::ReflectSpeed(const records::Spots::Speed& speed) {
  if (!isEnabled()) return;
  m_Session->walkingPoints.ReflectCurrent(speed.qmp);
  m_Session->context.ReadCount("totalMoveDistance", speed.totalMoveDistance,
                               m_Session->profile.totalMoveDistance);
  std::int64_t today = 0;
  if (m_Session->context.ReadCount("todayMoveDistance", speed.todayMoveDistance, today))
    m_Session->today.SetMoveDistance(today);
  m_Session->announces.EnqueueBlockBonus(speed.blockBonuses);
}

void GameWork::Update() {
  constexpr double kPause = 3;  // seconds
  m_Session->efficacies.UpdateTime();
  m_Session->today.Update();
  const double now = engine::RealTime();
  if (!GetUpdateRequest().soon || playerWork() == nullptr || now < m_NextPackage) return;
  m_NextPackage = now + kPause;
  GetPlayerPackage(nullptr);
}

}  // namespace state
