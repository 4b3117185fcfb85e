#include <gmock/gmock.h>

#include <chrono>
#include <ctime>
#include <random>

#include "field/city/city_block_manager.h"
#include "field/city/city_block_replies.h"
#include "field/city/city_block_visits.h"
#include "field/entities/works/spot_updater.h"
#include "field/world/map.h"
#include "field/world/map_location_observer.h"
#include "framework/records/json.h"
#include "masterdata/store/folder_source.h"
#include "network/services/blocks.h"
#include "network/services/debug.h"
#include "network/services/notes.h"
#include "network/services/spots.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/badge_counts.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/game_function.h"
#include "state/game/session/harvest_of_day.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/profile.h"
#include "state/game/session/range_paint.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "tests/network/services/player.h"
#include "tests/state/game/add_game.h"
#include "tests/support/rounds.h"

namespace {

using namespace state;
using field::CityBlockManager;
using network::records::Block::StateChangingsResponse;
using server::Fault;
using std::make_shared;
using BillingItem = services::MyBillingItemsShop;

// A player on the home screen, with the state of the game but without any view.
struct Session {
  Session() {
    game.SignUp();
    services::gameHooks.reflectBadgeCount = [this](const auto& badge) { state.badges().Reflect(badge); };
    state.InitializeWork();
    game.Do([this](auto then) { state.GetPlayer(then); });
    Home();
  }

  void Home() {
    game.Do([this](auto then) { state.GetPlayerPackage(then); });
  }

  // Returns all numbers that both the client and the server know.
  std::map<std::string, std::int64_t> Client() {
    std::map<std::string, std::int64_t> all = {
        {"rankExp", state.playerWork()->rankExp()},
        {"gold", state.wallet().gold()},
        {"qmp", state.walkingPoints().current()},
        {"inventory", state.itemBox().maxInventoryCount()},
        {"skin", state.playerWork()->skinWork->skinId},
        {"maxBlockArea", state.profile().maxBlockArea},
        {"totalBlockArea", state.profile().totalBlockArea},
        {"distance", state.profile().totalMoveDistance},
        {"wow", state.rangePaint().readyAt() - state.constants().rangePaintRecoverTime},
        {"notes", state.notes().remainCount()},
        {"harvest", state.harvest().earned()},
        {"free stones", state.wallet().freeWalkStone()},
        {"paid stones", state.wallet().paidWalkStone()},
        {"presents", state.badges().presentBox()},
        {"achievements", state.badges().achievementUnlock()},
    };
    for (const auto& [kind, efficacy] : state.efficacies().byKind())
      all["efficacy " + std::to_string(efficacy.fieldEfficacyDataId)] = efficacy.applied;
    return all;
  }
  std::map<std::string, std::int64_t> Server() {
    const auto whole = game.Ask<records::Players::PlayerWithOtherParams>(
        [](auto then) { make_shared<services::MyPlayer>()->Get(then); });
    const auto stones = *game.Ask<records::WalkStoneShop::PurchaseResult>(
                                 [](auto then) { make_shared<services::MyWalkStones>()->Get(then); })
                             .walkStone;
    const auto badge = game.Ask<records::BadgeCountResult>([](auto then) {
      make_shared<services::MyBadge>()->BadgeCountGet(services::MyBadge::Filter::All, then);
    });
    const records::Player& me = *whole.player;
    std::map<std::string, std::int64_t> all = {
        {"rankExp", std::stoll(me.rankExp)},
        {"gold", me.gold},
        {"qmp", me.qmp->qmp},
        {"inventory", me.maxInventoryCount},
        {"skin", me.skinId},
        {"maxBlockArea", std::stoll(me.maxBlockArea)},
        {"totalBlockArea", std::stoll(me.totalBlockArea)},
        {"distance", std::stoll(me.totalMoveDistance)},
        {"wow", me.wow->updated},
        {"notes", me.noteRemain->count},
        {"harvest", me.harvest->earned},
        {"free stones", std::stoll(stones.freeWalkStone)},
        {"paid stones", std::stoll(stones.paidWalkStone)},
        {"presents", *badge.presentBox},
        {"achievements", *badge.achievementUnlock},
    };
    for (const auto& efficacy : whole.fieldEfficacies.value())
      all["efficacy " + std::to_string(efficacy.fieldEfficacyDataId)] = efficacy.applied;
    return all;
  }

  masterdata::FolderSource files{MASTERDATA_FOLDER};
  field::Map map;
  Player game;
  Game& whole = AddGame(game.save, {files, files, nullptr});
  GameWork& state = whole.work;
  engine::Ref<field::MapLocationObserver> centre = map.centre =
      game.managers.Add<field::MapLocationObserver>();
  CityBlockManager& blocks = game.managers.Add<CityBlockManager>(map, whole);
};

// Performs the chosen one of a player's possible actions, and calls `done` after its reply or refusal.
void Act(Session& session, unsigned choice, std::vector<std::string> ids, const std::function<void()>& done) {
  const auto paint = [&session, done](const StateChangingsResponse& changes) {
    session.blocks.replies().ApplyBoughtPaints(framework::Json<StateChangingsResponse>::Serialize(changes));
    done();
  };
  const auto refused = [done](auto) { done(); };
  const auto buy = [&](std::int32_t product) {
    make_shared<BillingItem>()->Post(
        {product, 1},
        [&session, done](const auto& result) {
          session.state.ReflectPurchase(result);
          done();
        },
        refused);
  };
  switch (choice) {
    case 0:
      return session.blocks.visits().UseRangePaint(
          {records::Block::UseRangePaintType::WalkStone, {}}, [done](auto&) { done(); }, done);
    case 1:
      return buy(2);  // buys a wider circle
    case 2:
      return buy(4);  // buys notes
    case 3:
      return make_shared<services::Block::StatesRemote>()->Put({ids}, paint, refused);
    case 4:
      return session.state.BuyItem("qmp_charge", 1, done, refused);
    case 5: {
      records::Notes::NoteCreate note;
      note.title = ids[0];
      note.location = {35.6812, 139.7671};
      return make_shared<services::MyNotes>()->Post(
          note,
          [&session, done](const records::Notes::NoteCreateResult& result) {
            if (result.player) session.state.notes().Reflect(result.player->noteRemain, result.recentNotes);
            session.state.badges().Reflect(result.badge);
            done();
          },
          refused);
    }
    default:
      return make_shared<services::Block::StatesVisit>()->Put({std::move(ids), {}}, paint);
  }
}

void Play(int seed) {
  std::mt19937 random(seed);
  const auto draw = [&](std::size_t below) { return static_cast<unsigned>(random() % below); };
  static const std::vector<std::string> town = BlocksOfTown();
  const char* const parts[] = {
      "harvest", "qmp",    "wow",        "playerUpdates", "walkStone",      "badge",
      "rankExp", "player", "noteRemain", "freeWalkStone", "totalBlockArea", "fieldEfficacies"};
  Session session;
  session.game.Ask<records::WalkStoneShop::PurchaseResult>([&](auto then) {
    make_shared<services::Debug::DebugAddFreeWalkStone>()->Post({session.game.user.playerId, 100000}, then);
  });
  session.state.outdated().walkStone = true;
  session.Home();

  for (int burst = 0; burst < 4; ++burst) {
    const unsigned actions = 3 + draw(6);
    for (unsigned i = 0; i < actions; ++i) {
      const std::chrono::milliseconds delay(draw(15));
      session.game.server.Misbehave(seed % 2 == 0 || draw(2) == 0
                                        ? Fault{.kind = Fault::LateAnswer, .path = "/my/", .delay = delay}
                                        : Fault{.kind = Fault::Omit,
                                                .path = "/my/",
                                                .delay = delay,
                                                .part = parts[draw(std::size(parts))]});
    }
    unsigned finished = 0;
    for (unsigned i = 0; i < actions; ++i) {
      std::vector<std::string> ids;
      for (unsigned n = 1 + draw(4); n > 0; --n) ids.push_back(town[draw(town.size())]);
      constexpr unsigned kRangePaint = 0, kOthers = 11;  // only the first action is a range paint
      Act(session, i == 0 ? kRangePaint : 1 + draw(kOthers), ids, [&] { ++finished; });
    }
    session.game.RunUntil([&] { return finished == actions; });
    session.game.server.Behave();
  }
  session.Home();
  EXPECT_EQ(session.Client(), session.Server());
}

// Replies overtake each other. In every other session, some of them also lack parts.
TEST(Session, ClientAndServerAgreeOnEveryNumber) { PlayRounds(20, Play); }

TEST(Session, AWalkBringsItsPointsAtOnce) {
  constexpr int kSeconds = 600, kStep = 3;
  constexpr double kNorth = 1.4 / 111195;  // 1.4 m/s in degrees of latitude per second
  Session session;
  std::vector<records::Block::BackgroundVisitPoint> way;
  for (int second = 0; second < kSeconds; second += kStep) {
    way.push_back({.lng = 139.7671,
                   .lat = 35.6812 + second * kNorth,
                   .timestamp = std::uint64_t(std::time(nullptr) - kSeconds + second) * 1000,
                   .radius = 30,
                   .foreground = true});
  }
  session.game.Ask<records::Block::BackGroundVisitResponse>(
      [&](auto then) { make_shared<services::Block::BgVisit>()->PutBgVisit(way, then); });
  session.state.ReflectSpeed(session.game.Ask<records::Spots::Speed>(
      [](auto then) { make_shared<services::MySpeeds>()->Post(then); }));
  EXPECT_GT(session.state.profile().totalMoveDistance, 600);
  EXPECT_GT(session.state.walkingPoints().current(), 0);
  for (const char* number : {"distance", "qmp"})
    EXPECT_EQ(session.Client()[number], session.Server()[number]) << number;
}

TEST(Session, RemotePaintOpensWithPointsToPaint) {
  Session session;
  const std::vector<std::string> town = BlocksOfTown();
  for (std::size_t block = 0; session.state.playerWork()->rank() < 4; ++block) {
    ASSERT_LT(block, town.size());
    const auto changes = session.game.Ask<StateChangingsResponse>(
        [&](auto then) { make_shared<services::Block::StatesVisit>()->Put({{town[block]}, {}}, then); });
    session.blocks.replies().ApplyBoughtPaints(framework::Json<StateChangingsResponse>::Serialize(changes));
  }
  EXPECT_TRUE(session.state.playerWork()->remoteEnabled());
  EXPECT_GE(session.state.walkingPoints().current(), session.state.walkingPoints().max());
  EXPECT_EQ(session.Client(), session.Server());
}

TEST(Session, WalkStonesSpentOnPaintsReachTheStatistics) {
  Session session;
  std::vector<std::pair<std::string, std::int64_t>> spent;
  session.state.onWalkStonesSpent.Add(
      [&](const std::string& onWhat, std::int64_t count) { spent.emplace_back(onWhat, count); });
  session.game.Ask<records::WalkStoneShop::PurchaseResult>([&](auto then) {
    make_shared<services::Debug::DebugAddFreeWalkStone>()->Post({session.game.user.playerId, 100000}, then);
  });
  session.game.Do(
      [&](auto then) { session.blocks.visits().BuyGacha([then](const auto&) { then(); }, nullptr); });
  for (int paint = 0; paint < 2; ++paint) {        // the first paint is free
    session.game.place.position->latitude += .01;  // moves to a place where there is something to paint
    session.game.Do([&](auto then) {
      session.blocks.visits().UseRangePaint(
          {records::Block::UseRangePaintType::WalkStone, {}}, [then](auto&) { then(); }, nullptr);
    });
  }
  EXPECT_THAT(spent, testing::ElementsAre(testing::Pair("random_state_all", testing::Gt(0)),
                                          testing::Pair("happy", testing::Gt(0))));
}

TEST(Session, CheckInsReachTheStatistics) {
  Session session;
  std::vector<std::pair<std::string, std::int64_t>> checkins;
  session.state.onCheckin.Add(
      [&](const std::string& spot, std::int64_t count) { checkins.emplace_back(spot, count); });
  const std::string spot = town::Town().SpotsNear({35.6812, 139.7671}, 1).at(0).id;
  namespace SpotUpdater = field::SpotUpdater;
  session.game.Do([&](auto then) {
    SpotUpdater::PutSpotsCheckin(session.map, session.state, spot, [then](const auto&) { then(); }, nullptr);
  });
  session.game.Do([&](auto then) {  // refused: only one check-in a day is allowed
    SpotUpdater::PutSpotsCheckin(session.map, session.state, spot, nullptr, [then](const auto&) { then(); });
  });
  EXPECT_THAT(checkins, testing::ElementsAre(testing::Pair(spot, 1)));
}

}  // namespace
