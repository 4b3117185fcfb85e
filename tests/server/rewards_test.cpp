// Tests what the server gives to a player over weeks. The test calls the server's functions, and sets the
// clock.
#include <gmock/gmock.h>

#include <deque>
#include <functional>
#include <set>

#include "framework/text/sha256.h"
#include "masterdata/forms/message.h"
#include "server/bag.h"
#include "server/painting.h"
#include "server/post.h"
#include "server/reserved.h"
#include "server/routes/routes.h"
#include "server/way_gains.h"
#include "tests/server/town/spread.h"
#include "tests/server/walking_player.h"
#include "tests/support/zones.h"

using namespace server;

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr int64_t kEvening = 1'800'024'600;  // ten minutes before 16 January 2027 in Japan
constexpr town::Place kTokyo{35.6812, 139.7671};

struct Rewards : testing::Test {
  Rewards() {
    call.playerId = "aoi";
    call.place = kTokyo;
    call.loaded.emplace();
    store.Run("INSERT INTO accounts VALUES('Anonymous', 'AA', 1, 'secret')");
    store.Run("INSERT INTO players VALUES('aoi', 'Anonymous', 'AA', '', 'session', 0, '{}')");
  }
  // Returns the blocks around the player's own one.
  std::vector<std::string> Surroundings(size_t count) {
    std::vector<std::string> ids = town::Spread(town, own, count);
    ids.erase(ids.begin());
    return ids;
  }
  // Paints the player's own block, from which the others can be painted remotely.
  void PaintOwn() {
    store.Run("INSERT INTO blocks VALUES(?, ?, ?, 0, 0, 0)", call.playerId, own, BlockState::kPainted);
  }
  json Ask(const std::vector<Route>& routes, const std::string& path, json body = {},
           const std::string& method = "") {  // if empty, any method matches
    const auto route = std::ranges::find_if(
        routes, [&](const Route& r) { return path == r.path && (method.empty() || method == r.method); });
    call.body = std::move(body);
    return json::parse(route->handle(call).text);
  }
  void Login(bool isNewSession = false) {
    Ask(kAccountRoutes, "/login",
        {{"refreshUuid", isNewSession},
         {"accountProviderId", "Anonymous"},
         {"hashedAccountId", "AA"},
         {"nonce", "1"},
         {"signature", framework::Sha256("AnonymousAAsecret1")}});
  }
  void TakePresents() {
    std::vector<std::string> ids;
    for (const json& present : Presents(call)) ids.push_back(present["id"]);
    Ask(kInboxRoutes, "/my/presentBoxes/receive2", {{"ids", ids}});
  }
  // Returns the value of a goal as the game shows it.
  json Goal(int id) {
    const json statuses = Ask(kAchievementRoutes, "/my/unlockStatuses");
    for (const json& status : statuses["values"]) {
      if (status["achievementUnlockId"] == id) return status["achievement"]["value"];
    }
    return nullptr;
  }

  Store store{""};
  town::Town town;
  Tables tables{MASTERDATA_FOLDER};
  Call call{store, town, tables, kEvening};
  const std::string own = town.BlocksTouched(kTokyo, 1)[0];
};

// The machine's clock is wrong for an hour, and then corrected.
TEST_F(Rewards, ByAWrongClockNothingIsLostAndNothingWaits) {
  constexpr int kThreeTimesAsWide = 4, kAutoPaint = 7;  // effects that last for two and for eight hours
  const auto spots = town.SpotsNear(kTokyo, 2, [](const auto& s) { return s.opens < 0 && !s.visiting; });
  const std::string block = town.BlocksTouched(spots.at(0).point, 1).at(0);
  const auto setClock = [&](int64_t time) {
    call.SavePlayer();
    call.loaded.reset();
    call.now = time;
  };
  const auto waiting = [&] {
    std::vector<json> all{Ask(kAccountRoutes, "/my/player/recoveryCode", {}, "GET")["code"]};
    for (const auto& letters : {Messages(call), Presents(call)}) {
      for (const json& letter : letters) all.push_back(letter["id"]);
    }
    return all;
  };
  const auto useWow = [&] { Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}}); };
  const auto checkIn = [&](const town::SpotFacts& spot) {
    call.place = spot.point;
    Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", spot.id}});
  };
  const auto stampsOfMonth = [&] {
    const json rallies = Ask(kSpotRoutes, "/my/stampRallies")["values"];
    const auto isIt = [](const json& rally) { return rally["id"] == 11; };
    return std::find_if(rallies.begin(), rallies.end(), isIt)->at("checkinedSpotCount").get<int>();
  };
  const auto lastVisit = [&] {
    call.query = {{"blockIds[]", block}};
    const json last = Ask(kBlockRoutes, "/my/states")["values"][0]["lastVisitTime"];
    return last.is_null() ? 0 : last.get<int64_t>();
  };
  const auto paints = [&] { return HasEfficacy(call, rows::EfficacyKind::AutoPaint, call.now); };
  for (const int64_t wrong : {365 * kDay, 9 * kHour, -9 * kHour, -365 * kDay}) {
    SCOPED_TRACE(wrong / kHour);
    store.Run("DELETE FROM things");
    store.Run("DELETE FROM checkins");
    call.loaded.emplace().experience = tables.ranks.back().rankExp;  // highest rank: the circle can't grow
    const double circle = CircleOf(call);
    Welcome(call);
    checkIn(spots[1]);
    StartEfficacy(call, kAutoPaint);
    SpendPoints(call, 1);
    const int64_t points = call.player().points_at;
    waiting();

    setClock(call.now + wrong);
    Ask(kPlayerRoutes, "/my/speeds");
    EXPECT_EQ(paints(), wrong < 0);
    EXPECT_EQ(call.player().points_at, points);
    Welcome(call);
    const auto letters = waiting();
    StartEfficacy(call, kThreeTimesAsWide);
    SpendPoints(call, PointsOf(call));
    useWow();
    checkIn(spots[0]);
    call.now += kHour;

    setClock(call.now - wrong);
    EXPECT_THAT(waiting(), testing::IsSupersetOf(letters));
    EXPECT_TRUE(paints());
    EXPECT_GE(stampsOfMonth(), 1);
    EXPECT_LE(lastVisit(), call.now);
    EXPECT_EQ(CircleOf(call), 3 * circle) << "as it was paid for";
    call.now += kHour;
    EXPECT_GT(PointsOf(call), 0);
    call.now += kHour;
    EXPECT_EQ(CircleOf(call), circle) << "no longer than that";
    call.now += kDay;
    EXPECT_FALSE(paints());
    EXPECT_TRUE(IsVisitDue(call, block, call.now + kDay));
    EXPECT_NO_THROW(useWow());
    EXPECT_NO_THROW(checkIn(spots[0]));
    call.now += kDay;
  }
}

TEST_F(Rewards, WhoWalksPastMidnightIsGreetedTheNextDayToo) {
  for (int day = 1; day <= 3; ++day, call.now += kDay) {
    Login();
    Login();
    EXPECT_EQ(call.player().counters[Counter::LoginCount], day);
    EXPECT_EQ(Presents(call).size(), size_t(day));
    call.now += kHour;
    Ask(kPlayerRoutes, "/my/speeds");
    call.now -= kHour;
  }
}

TEST_F(Rewards, TheHarvestIsCountedFromMidnight) {
  call.Put(kinds::kHarvest, std::to_string(DayOf(call.now)), 12);
  EXPECT_EQ(HarvestRecord(call), json({{"updated", call.now}, {"earned", 12}}));
  call.now += kHour;
  EXPECT_EQ(HarvestRecord(call), json({{"updated", call.now}, {"earned", 0}}));
}

// A player who changes the clock back and forth gets each day's rewards only once.
TEST_F(Rewards, EachDayBringsWhatItBringsOnce) {
  constexpr char kOfWeek[] = "walkmap.week";
  const int field = tables.Fixture(rows::BlockFixtureType::HarvestField, 1);
  const std::vector<std::string> fields = town.BlocksTouched(kTokyo, 300);
  const auto harvest = [&] {
    for (const std::string& id : fields)
      store.Run("INSERT OR REPLACE INTO blocks VALUES('aoi', ?, ?, ?, ?, 0)", id, BlockState::kPainted, field,
                call.now);
    Ask(kBlockRoutes, "/my/states/tap", {{"blockIds", fields}});
    return HarvestRecord(call)["earned"].get<int64_t>();
  };
  int payments = 0;
  const auto buy = [&] {
    const json receipt{{"productId", kOfWeek}, {"transactionId", std::to_string(++payments)}};
    Ask(kShopRoutes, "/my/walkStonesShop", {{"id", kOfWeek}, {"receipt", receipt.dump()}}, "POST");
  };
  const int64_t today = call.now, ahead = today + 7 * kDay;
  for (const int64_t time : {today, ahead}) {
    call.now = time;
    Login();
    EXPECT_EQ(harvest(), 30);
    EXPECT_NO_THROW(buy());
  }
  const int64_t stones = call.player().free_stones;
  for (const int64_t time : {today, ahead, today}) {
    call.now = time;
    Login();
    EXPECT_EQ(harvest(), 30);
    EXPECT_THROW(buy(), Refusal);
  }
  EXPECT_EQ(Presents(call).size(), 2);
  EXPECT_EQ(call.player().free_stones, stones);
  call.now = today + kDay;
  Login();
  EXPECT_EQ(Presents(call).size(), 3) << "nobody waits for what a wrong clock has told";
  EXPECT_EQ(HarvestRecord(call)["earned"], 0);
}

TEST_F(Rewards, TheGiftsOfTheDayComeInTurn) {
  const auto gift = [&] {
    call.now += kDay;
    Login();
    const json present = Presents(call).at(0);
    return present["item"].dump() + present["freeWalkStoneCount"].dump();
  };
  std::string last;
  for (int day = 0; day < 20; ++day) EXPECT_NE(std::exchange(last, gift()), last);
}

TEST_F(Rewards, EverythingInTheTablesCanBeHad) {
  std::set<int> had, all;
  for (int day = 0; day < 70; ++day, call.now += kDay) {
    Login();
    TakePresents();
  }
  for (const auto& box : tables.boxes) had.insert({box.itemId1, box.itemId2, box.itemId3});
  for (int rally = 0; rally < 12; ++rally) RewardRally(call, {});  // completes the rally of twelve months
  for (const auto& skin : tables.skins) {
    if (OwnsSkin(call, skin)) had.insert(skin.itemId);
  }
  for (const auto& item : tables.goods) {
    all.insert(item.id);
    if (CountInBag(call, item.id) > 0) had.insert(item.id);
  }
  EXPECT_EQ(had, all);
}

TEST_F(Rewards, ThingsToUseThatDontFitWaitAmongThePresents) {
  constexpr int kPaint = 500001002, kAcorn = 500004000;
  for (const int item : {kPaint, kAcorn}) {
    const int64_t most = tables.Item(item)->limitCount;
    ChangeBag(call, item, most - 1);
    const json reward = GiveItem(call, item, 3);
    EXPECT_EQ(CountInBag(call, item), most);
    EXPECT_EQ(reward["presentBox"], item == kPaint);
    EXPECT_EQ(reward["destroyedCount"], item == kPaint ? 0 : 2);
  }
  ASSERT_EQ(Presents(call).size(), 1);
  EXPECT_EQ(Presents(call)[0]["item"], json({{"id", kPaint}, {"count", 2}}));
}

// If the bag has no room for an item, the player gets something else.
TEST_F(Rewards, InPlaceOfWhatCantBeCarriedThereAreWalkStones) {
  constexpr int kAcorn = 500004000, kPaint = 500001002, kCandy = 500001000, kCloth = 500002000;
  ChangeBag(call, kAcorn, 98);
  ChangeBag(call, kCandy, 99);  // 99 of 100 slots are taken
  const struct {
    int item;
    int64_t found, taken, stones;
  } cases[] = {{kAcorn, 2, 2, 0}, {kAcorn, 3, 2, 1}, {kAcorn, 30, 2, 3},
               {kCandy, 2, 1, 1}, {kPaint, 5, 5, 0}, {kCloth, 1, 1, 0}};
  for (const auto& c : cases) {
    const auto [count, stones] = FindThings(call, c.item, c.found);
    EXPECT_EQ(std::pair(count, stones), std::pair(c.taken, c.stones)) << &c - cases;
  }
  call.player().inventory = tables.Constant("ITEM_BOX_LIMIT");
  EXPECT_EQ(FindThings(call, kCloth, 1).count, 0) << "there is nothing left to widen";
  call.player().free_stones = 1000;
  EXPECT_THROW(Ask(kShopRoutes, "/my/billingItemsShop", {{"id", 8}, {"count", 1}}, "POST"), Refusal);

  call.player().inventory = 99;
  for (int day = 0; day < 14; ++day, call.now += kDay) Login();
  for (const json& present : Presents(call)) {
    const json& item = present["item"];
    if (!item.is_null()) EXPECT_GT(RoomFor(call, *tables.Item(item["id"])), 0) << item;
  }
}

// Earlier versions sent presents even to players who already had too many of the item.
TEST_F(Rewards, PresentsThatCantBeTakenBecomeWalkStonesOnce) {
  constexpr int kAcorn = 500004000, kPaint = 500001002;
  ChangeBag(call, kAcorn, 90);
  ChangeBag(call, kPaint, 99);
  Login();
  TakePresents();
  for (int walk = 0; walk < 20; ++walk) SendPresent(call, {}, {.item = kAcorn, .count = 6}, 90);
  SendPresent(call, {}, {.item = kPaint, .count = 2}, 90);
  for (int repeats = 0; repeats < 2; ++repeats) {
    Login();
    EXPECT_EQ(Ask(kInboxRoutes, "/my/presentBoxes")["totalCount"], 3);
  }
  const int64_t stones = call.player().free_stones;
  TakePresents();
  EXPECT_EQ(CountInBag(call, kAcorn), 96);
  EXPECT_EQ(call.player().free_stones, stones + 11) << "for 114 acorns";
  ASSERT_EQ(Presents(call).size(), 1);
  EXPECT_EQ(Presents(call)[0]["item"]["id"], kPaint) << "waits until some were used";
  SendPresent(call, {}, {.item = kAcorn, .count = 6}, 90);
  Ask(kInboxRoutes, "/my/presentBoxes");
  TakePresents();
  EXPECT_EQ(call.player().free_stones, stones + 12) << "for 120";
}

TEST_F(Rewards, AClothMakesRoomInAFullItemBox) {
  constexpr int kCandy = 500001000, kLargeCandy = 500001001, kCloth = 500002000, kBoxIsFull = 2;
  const auto take = [&] {
    const std::string id = Presents(call).at(0)["id"];
    return Ask(kInboxRoutes, "/my/presentBoxes/receive2",
               {{"ids", {id}}})["presentBoxes"][0]["failureReason"];
  };
  ChangeBag(call, kLargeCandy, 40);
  EXPECT_EQ(GiveItem(call, kCandy, 61)["presentBox"], true);
  EXPECT_EQ(CountInBag(call, kCandy), 60);
  EXPECT_EQ(take(), kBoxIsFull);
  EXPECT_EQ(GiveItem(call, kCloth, 1)["presentBox"], false);
  UseItem(call, kCloth);
  EXPECT_EQ(take(), 0);
  EXPECT_EQ(CountInBag(call, kCandy), 61);
}

// Ten candies last ten times as long. Cloths enlarge the bag, and aren't used up when it has its full size.
TEST_F(Rewards, SeveralAreUsedAtOnce) {
  constexpr int kCandy = 500001000, kCloth = 500002000, kHalfAnHour = 30 * kMinute;
  const double circle = CircleOf(call);
  ChangeBag(call, kCandy, 12);
  UseItem(call, kCandy, 10);
  EXPECT_EQ(CountInBag(call, kCandy), 2);
  call.now += 10 * kHalfAnHour - 1;
  EXPECT_GT(CircleOf(call), circle);
  call.now += 1;
  EXPECT_EQ(CircleOf(call), circle);
  for (const int wrong : {3, 0, -1}) EXPECT_THROW(UseItem(call, kCandy, wrong), Refusal) << wrong;

  call.player().inventory = 275;
  ChangeBag(call, kCloth, 5);
  UseItem(call, kCloth, 5);
  EXPECT_EQ(CountInBag(call, kCloth), 2);
  EXPECT_EQ(call.player().inventory, 305);
  EXPECT_THROW(UseItem(call, kCloth, 2), Refusal);
}

TEST_F(Rewards, BatchPaintsCountForTheirGoal) {
  constexpr int kBatchPainter = 30;
  call.player().experience = tables.ranks.back().rankExp;  // a rank at which the goal is open
  for (const std::string& id : town.BlocksTouched(kTokyo, 100)) call.Put(kinds::kReservedRide, id, call.now);
  PaintReserved(call, 3);
  EXPECT_EQ(Goal(kBatchPainter), "3");
}

// ---- Purchases that somebody has to approve first

struct LatePurchases : Rewards {
  json Buy(const std::string& product, int64_t paidAt, const std::string& buyer = "aoi") {
    const json receipt{{"productId", product},
                       {"transactionId", std::to_string(++payments)},
                       {"accountId", buyer},
                       {"purchaseTime", paidAt * 1000}};
    return Ask(kShopRoutes, "/my/walkStonesShop", {{"id", product}, {"receipt", receipt.dump()}}, "POST");
  }
  int64_t Bought(const std::string& product) {
    const auto row = std::ranges::find(tables.stones, product, &rows::OpWalkStoneShopList::productId);
    const json products = Ask(kShopRoutes, "/my/walkStonesShop")["values"];
    for (const json& each : products) {
      if (each["id"] == row->id) return each["purchaseCount"];
    }
    return -1;
  }
  int payments = 0;
};

TEST_F(LatePurchases, CountWhenTheyWerePaid) {
  constexpr char kNewYear[] = "walkmap.newyear", kOfWeek[] = "walkmap.week";
  const int64_t end =
      std::ranges::find(tables.stones, kNewYear, &rows::OpWalkStoneShopList::productId)->saleEnd;
  call.now = end + kMinute;
  tables.TurnTo(call.now);
  Buy(kNewYear, end - kMinute);
  EXPECT_THROW(Buy(kNewYear, end - kMinute), Refusal);
  call.now = YearsLater(end - kMinute, 1);
  tables.TurnTo(call.now);
  EXPECT_EQ(Bought(kNewYear), 0) << "next year's is still there";
  Buy(kNewYear, call.now);
  EXPECT_EQ(Bought(kNewYear), 1);

  constexpr int64_t kMonday = 1'800'198'000;  // midnight in Japan
  call.now = kMonday + kMinute;
  Buy(kOfWeek, call.now);
  Buy(kOfWeek, kMonday - kMinute);
  EXPECT_EQ(Bought(kOfWeek), 1) << "and this week's was bought, still";
}

// Another player uses the device by the time of the approval.
TEST_F(LatePurchases, BelongToThePlayerWhoPaid) {
  constexpr char kStones[] = "walkmap.stones80";
  store.Run("INSERT INTO players VALUES('ren', 'Anonymous', 'BB', '', '', 0, '{}')");
  for (int repeats = 0; repeats < 2; ++repeats) {
    payments = 0;
    EXPECT_EQ(Buy(kStones, call.now, "ren")["walkStone"]["paidWalkStone"], "0");
  }
  Call ren{store, town, tables, call.now, kTokyo, "ren"};
  EXPECT_EQ(ren.player().paid_stones, 80);
  EXPECT_EQ(Messages(ren).size(), 1u);
  Buy("walkmap.auto30", call.now, "ren");
  EXPECT_THAT(json(Messages(ren)).dump(), testing::HasSubstr("自動ペイント")) << "which runs by now";
}

// The buyer was given up for the player who uses the device now, or is missing in this world.
TEST_F(LatePurchases, BelongToThePlayerWhoReplacedTheBuyer) {
  call.store.Run("INSERT INTO players(id, account) VALUES('gone', '')");
  for (const int stones : {80, 160}) {
    call.SavePlayer();
    call.loaded.reset();
    const json reply = Buy("walkmap.stones80", call.now, stones == 80 ? "gone" : "of another world");
    EXPECT_EQ(reply["walkStone"]["paidWalkStone"], std::to_string(stones));
  }
  EXPECT_EQ(Messages(call).size(), 2u);
  Buy("walkmap.auto30", call.now - 15 * kMinute, "gone");
  EXPECT_THAT(json(Messages(call)).dump(), testing::HasSubstr("返金"));
}

// The letter about the refund must be there once, however often the receipt arrives, and whoever sends it.
TEST_F(LatePurchases, ThatAreRefusedAreToldToThePlayerWhoPaid) {
  store.Run("INSERT INTO players VALUES('ren', 'Anonymous', 'BB', '', '', 0, '{}')");
  Call ren{store, town, tables, call.now, kTokyo, "ren"};
  for (const std::string player : {"aoi", "aoi", "ren"}) {
    call.SavePlayer();
    call.loaded.reset();
    call.playerId = player;
    payments = 0;
    const json reply = Buy("walkmap.auto30", call.now - 15 * kMinute, "ren");
    EXPECT_EQ(reply["additionalResults"], json({{"refused", "1"}})) << player;
    ASSERT_EQ(Messages(ren).size(), 1u);
  }
  EXPECT_THAT(json(Messages(ren)).dump(), testing::HasSubstr("返金"));
}

TEST_F(LatePurchases, BringNoAutoPaintOfWhichHalfWouldBeOver) {
  constexpr char kHalfAnHour[] = "walkmap.auto30";
  EXPECT_THROW(Buy(kHalfAnHour, call.now - 15 * kMinute), Refusal);
  Buy(kHalfAnHour, call.now - 14 * kMinute);
  EXPECT_TRUE(HasEfficacy(call, rows::EfficacyKind::AutoPaint, call.now + 29 * kMinute));
}

TEST_F(LatePurchases, WhatABatchCantPaintAnyMoreIsKeptAndTold) {
  constexpr char kFifty[] = "walkmap.paint50";
  const auto passed = town.BlocksTouched(kTokyo, 800);
  call.Put(kinds::kReservedRide, passed[0], call.now);
  call.english = true;
  const json reply = Buy(kFifty, call.now);
  EXPECT_EQ(reply["additionalResults"]["paint_reserved.painted"], "1");
  EXPECT_EQ(Messages(call)[0]["title"], "Batch paint left over: 49 blocks");
  EXPECT_EQ(Presents(call)[0]["reasonFreeMsg"], R"({"paintCount":1})");
  const auto kept = [&] {
    const json products = Ask(kShopRoutes, "/my/walkStonesShop")["values"];
    int64_t count = 0;
    for (const json& product : products) count = std::max(count, product["keptCount"].get<int64_t>());
    return count;
  };
  EXPECT_EQ(kept(), 49);
  EXPECT_EQ(Pass(call, {passed.begin() + 1, passed.begin() + 111}, call.now).size(), 110);
  EXPECT_EQ(kept(), 49) << "walks are free";
  EXPECT_EQ(Pass(call, {passed.begin() + 111, passed.begin() + 121}, call.now, Touch::Pass).size(), 10);
  EXPECT_EQ(kept(), 39);
}

TEST_F(Rewards, AutoPaintPaintsAllThatWasPassedWhileItRan) {
  constexpr int kAutoPaintForHalfAnHour = 5;
  StartEfficacy(call, kAutoPaintForHalfAnHour);
  const int64_t began = call.now;
  call.now += 3 * kHour;  // three hours with the game closed
  EXPECT_TRUE(EfficacyRecords(call).empty());
  EXPECT_EQ(TouchOf(call, true, began + 10 * kMinute), Touch::Paint);
  EXPECT_EQ(TouchOf(call, true, began + 40 * kMinute), Touch::Pass);
}

TEST_F(Rewards, OneTapTakesWhatWasShownAsWaiting) {
  call.player().counters[Counter::BlockPaintCount] = 50;  // enough for three goals of a series
  const auto receive = [&] {
    return Ask(kAchievementRoutes, "/my/unlockStatuses/receiveAll", {{"category", 0}})["walkStone"]["earned"];
  };
  for (const int stones : {5, 5, 10, 0}) EXPECT_EQ(receive(), stones);
}

TEST_F(Rewards, AGoalShowsUpOnceItCanBeReached) {
  constexpr int kRally = 24, kWow = 27, kBatchPaint = 30, kNote = 51;
  for (const auto& rank : tables.ranks) {
    call.player().experience = rank.rankExp;
    call.Remove(kinds::kReservedRide, own);
    EXPECT_EQ(Goal(kBatchPaint), nullptr) << "before the first ride";
    call.Put(kinds::kReservedRide, own, call.now);
    EXPECT_EQ(Goal(kRally) != nullptr, rank.stampRally) << rank.rank;
    EXPECT_EQ(Goal(kWow) != nullptr, rank.wow) << rank.rank;
    EXPECT_EQ(Goal(kBatchPaint) != nullptr, rank.convenientFunction) << rank.rank;
    EXPECT_EQ(Goal(kNote) != nullptr, rank.note) << rank.rank;
  }
}

TEST_F(Rewards, AnEventCountsTheWalksSinceItBegan) {
  auto& event = *std::ranges::find_if(tables.achievements, [](const auto& row) { return row.start != 0; });
  const auto waiting = [&] { return Ask(kPlayerRoutes, "/my/badge/badgeCount")["limitedAchievementUnlock"]; };
  const int64_t today = DayOf(call.now);
  event.start = kEvening + 10 * kMinute;
  event.end = event.start + kDay - 1;
  event.unlockValue = 100;
  CreditMetres(call, today, 50'000);
  call.now = event.start;
  CreditMetres(call, today, 60'000);  // metres of the day before the event, reported late
  EXPECT_EQ(Goal(event.id), "0");
  EXPECT_EQ(waiting(), 0);
  CreditMetres(call, today + 1, 111);
  EXPECT_EQ(Goal(event.id), "111");
  EXPECT_EQ(waiting(), 1);
  call.now += kDay;
  CreditMetres(call, today + 2, 500);
  EXPECT_EQ(Goal(event.id), "111");
}

// Earlier versions sold what was walked with the game closed, beyond the first blocks of a day.
TEST_F(Rewards, WhatWasWalkedAndNeverPaintedIsPaintedAtTheNextLogin) {
  constexpr int kClosed = 18;
  call.Put(kinds::kReserved, own, call.now);
  for (int login = 0; login < 2; ++login) Login();
  EXPECT_EQ(LoadBlock(call, own).number, BlockState::kPainted);
  EXPECT_EQ(call.player().experience, ExperienceOf(*town.FindBlock(own)));
  EXPECT_EQ(Goal(kClosed), "1");
}

// If rides painted blocks like walks, an hour on a train would be worth a year of walks.
TEST_F(Rewards, ARideLeavesBlocksToBePaintedForLittleExperience) {
  constexpr int kAutoPaint = 5;
  const auto move = [&](int64_t seconds, double metres) {
    const json here{{"lat", call.place.lat},
                    {"lng", call.place.lng},
                    {"timestamp", call.now * 1000},
                    {"radius", 30},
                    {"foreground", true}};
    Ask(kBlockRoutes, "/my/states/bgVisit", {{"visitPoints", {here}}});
    call.now += seconds;
    call.place.lat += metres / 111'200;
  };
  // Touches the unpainted blocks around the player. Returns their new state, and which share of the blocks'
  // experience the player gets.
  const auto touch = [&](const std::string& how) {
    auto ids = town.BlocksTouched(call.place, 30);
    std::erase_if(ids, [&](const auto& id) { return LoadBlock(call, id).number == BlockState::kPainted; });
    double worth = 0;
    for (const auto& id : ids) worth += double(ExperienceOf(*town.FindBlock(id)));
    const json reply = Ask(kBlockRoutes, "/my/states/" + how, {{"blockIds", ids}});
    const double experience = std::stod(reply["addedRankExp"].get<std::string>());
    return std::pair(reply["blocks"][0]["stateNumber"].get<int>(), std::round(20 * experience / worth) / 20);
  };
  const std::pair painted(2, 1.), visited(1, 0.), paintedOnRide(2, .1);

  EXPECT_EQ(touch("visit"), painted);
  move(1, 70);
  EXPECT_EQ(touch("visit"), painted) << "the position trembles";
  move(60, 300);
  EXPECT_EQ(touch("visit"), painted) << "a run";
  move(10, 200);
  EXPECT_EQ(touch("visit"), visited) << "a train";
  move(2, 100);
  EXPECT_EQ(touch("visit"), visited) << "still the same";
  EXPECT_EQ(touch("tap"), paintedOnRide);
  move(10, 200);
  EXPECT_EQ(touch("visit"), visited);
  move(60, 0);
  EXPECT_EQ(touch("visit"), painted) << "off the train";
  move(10, 600);
  StartEfficacy(call, kAutoPaint);
  EXPECT_EQ(touch("visit"), paintedOnRide);
  move(kHour, 20'000);
  EXPECT_EQ(touch("visit"), painted) << "a walk after it, with the game open again";
}

// The server may hear of a ride later. Blocks that were passed with the game closed can also be painted in a
// batch.
TEST_F(Rewards, ARideThatIsToldLateLeavesItsBlocksToBePainted) {
  for (const bool isOpen : {true, false}) {
    SCOPED_TRACE(isOpen ? "without a connection" : "with the game closed");
    json points;
    for (int i = 0; i < 30; ++i) {
      call.place.lat += .002;  // 220 metres north
      call.now += 10;
      points.push_back({{"lat", call.place.lat},
                        {"lng", call.place.lng},
                        {"timestamp", call.now * 1000},
                        {"radius", 30},
                        {"foreground", isOpen}});
    }
    const json reply = Ask(kBlockRoutes, "/my/states/bgVisit", {{"visitPoints", points}});
    EXPECT_TRUE(reply["reservedBlockIds"].empty());
    const std::string last = town.BlocksTouched(call.place, 30)[0];
    EXPECT_EQ(LoadBlock(call, last).number, BlockState::kVisited);
    EXPECT_EQ(std::ranges::count(ReservedBlocks(call), last), isOpen ? 0 : 1);
  }
}

TEST_F(Rewards, EventsComeBackEveryYear) {
  constexpr int kEvents = 3;
  constexpr std::array kThirdOfJanuary{2'051'406'000, 2'082'942'000, 2'114'564'400};  // 2035 to 2037
  std::set<int> told;
  int version = 0;
  for (const int64_t day : kThirdOfJanuary) {
    call.now = day;
    tables.TurnTo(day + 366 * kDay);  // the clock was a year ahead for a moment
    tables.TurnTo(day);
    CreditMetres(call, DayOf(day), 30'000);
    const auto receive = [&] {
      const json reply = Ask(kAchievementRoutes, "/my/unlockStatuses/receiveAll", {{"category", kEvents}});
      return reply["walkStone"]["earned"];
    };
    for (const int stones : {20, 50, 0}) EXPECT_EQ(receive(), stones) << day;

    const auto holds = [&](const auto& row) { return row.start != 0 && row.start <= day && day <= row.end; };
    const auto banners = rows::ReadMessage<rows::EventBanner>(tables.File("EventBanner", day));
    EXPECT_EQ(std::ranges::count_if(banners, holds), 1);
    const auto messages = rows::ReadMessage<rows::Message>(tables.File("Message", day));
    EXPECT_TRUE(told.insert(std::ranges::find_if(messages, holds)->id).second) << "the game tells each once";
    EXPECT_GT(tables.Version(day), version) << "the game loads them anew";
    version = tables.Version(day);
    EXPECT_EQ(tables.Version(day + kHour), version);
  }
}

// A player may reach a goal in the last minute of the year, and request the reward in the next year or weeks
// later.
TEST_F(Rewards, WhatWasReachedInTimeCanBeReceivedForSomeWeeks) {
  constexpr int64_t kEnd = 1'798'729'199;
  constexpr int kYearEndWalk = 54, kMetres = 20'000;
  const struct {
    const char* what;
    int64_t metres, asks;
    bool isPaid;
  } cases[] = {{"a second later", kMetres, kEnd + 1, true},
               {"weeks later", kMetres, kEnd + 20 * kDay, true},
               {"after the winter", kMetres, kEnd + 60 * kDay, false},
               {"a metre was missing", kMetres - 1, kEnd + 1, false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    Tables year(MASTERDATA_FOLDER);
    Call walker{store, town, year, kEnd - 10 * kDay};
    walker.playerId = "aoi";
    walker.place = kTokyo;
    walker.loaded.emplace();
    const auto ask = [&](const std::vector<Route>& routes, const std::string& path) {
      year.TurnTo(walker.now);
      return json::parse(std::ranges::find(routes, path, &Route::path)->handle(walker).text);
    };
    store.Run("DELETE FROM things");
    store.Run("DELETE FROM days");
    CreditMetres(walker, DayOf(walker.now), c.metres);
    NoteAchieved(walker);
    for (walker.now = kEnd + 1; walker.now < c.asks; walker.now += kDay)  // walks on after the event
      CreditMetres(walker, DayOf(walker.now), 1000);
    walker.now = c.asks;
    walker.path = {std::to_string(kYearEndWalk)};
    const json reply = ask(kAchievementRoutes, "/my/unlockStatuses/*/receive");
    EXPECT_EQ(reply["walkStone"]["earned"], c.isPaid ? 30 : 0);
    for (const json& status : reply["unlockStatuses"]) {
      if (!c.isPaid || status["achievementUnlockId"] != kYearEndWalk) continue;
      EXPECT_EQ(status["achievement"]["updated"], kEnd - 10 * kDay) << "when it was achieved";
    }
    EXPECT_EQ(ask(kAchievementRoutes, "/my/unlockStatuses/*/receive")["walkStone"]["earned"], 0);
  }
}

TEST_F(Rewards, EveryThirdRallyBringsACostumeTheOthersWalkStonesAndEachSaysSo) {
  std::set<std::string> titles;
  for (size_t rally = 1; rally <= 15; ++rally) {
    const std::string prize = PrizeOfRally(call).ja;
    RewardRally(call, {"お参り", "Shrine walk"});
    const std::vector<json> letters = Messages(call);
    ASSERT_EQ(letters.size(), rally);
    const json stones = letters[0]["freeWalkStoneCount"];
    EXPECT_EQ(stones.is_null(), rally % 3 == 0 && rally < 15) << "there are four to win";
    EXPECT_THAT(stones.is_null() ? letters[0]["title"].get<std::string>() : "あゆみ石" + stones.dump() + "個",
                testing::StartsWith(prize));
    titles.insert(letters[0]["title"]);
    EXPECT_THAT(letters[0]["description"].get<std::string>(), testing::HasSubstr("お参り"));
  }
  EXPECT_EQ(titles.size(), 5) << "each costume by its name";
}

TEST_F(Rewards, TheRallyOfTheMonthBeginsAnewWithTheNext) {
  const auto isIt = [](const json& rally) { return rally["id"] == 11; };
  const auto rally = [&] {
    const json rallies = Ask(kSpotRoutes, "/my/stampRallies")["values"];
    return *std::find_if(rallies.begin(), rallies.end(), isIt);
  };
  const auto milliseconds = [](const json& text) { return std::stoll(text.get<std::string>()); };
  for (int month = 0; month < 2; ++month) {
    EXPECT_EQ(rally()["achieveRate"], 0);
    int left = rally()["requiredSpotCount"];
    for (const town::SpotFacts& spot : town.SpotsNear(kTokyo, 50)) {
      if (spot.opens >= 0 || spot.visiting || left-- <= 0) continue;
      call.place = spot.point;
      const json achieved =
          Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", spot.id}})["achieveStampRallies"];
      EXPECT_EQ(std::any_of(achieved.begin(), achieved.end(), isIt), left == 0);
    }
    const int64_t end = milliseconds(rally()["availablePeriodEndTime"]) / 1000;
    EXPECT_GT(end, call.now);
    EXPECT_LT(end, call.now + 31 * kDay);
    call.now = end + 1;
  }
}

TEST_F(Rewards, EverySpotCountsForItsKind) {
  auto spots = town.SpotsNear(kTokyo, 400);
  const auto port = [](const auto& spot) { return spot.fixture == town::kPortSpot; };
  spots.push_back(town.SpotsNear(kTokyo, 1, port).at(0));
  std::set<int> kinds;
  for (const town::SpotFacts& spot : spots) {
    call.query = {{"spotIds[]", spot.id}};
    const json record = Ask(kSpotRoutes, "/my/spots")["values"][0];
    kinds.insert(record["fixtureId"].get<int>());
    EXPECT_EQ(record["attributes"].size(), 3) << spot.name.en;
    EXPECT_NE(record["attributes"][0]["name"], "") << spot.name.en;
    EXPECT_NE(record["attributes"][0]["logoId"], 0) << spot.name.en;
  }
  EXPECT_EQ(kinds.size(), tables.spots.size());
}

// A player who comes every day or every week hears all greetings before the first one is repeated.
TEST_F(Rewards, ASpotGreetsInOtherWordsEachDay) {
  const auto greeting = [&](const town::SpotFacts& spot) -> std::string {
    call.query = {{"spotIds[]", spot.id}};
    const json actions = Ask(kSpotRoutes, "/my/spots")["values"][0]["attributes"][0]["spotCheckinActions"];
    EXPECT_EQ(actions.size(), 1) << spot.name.en;
    return actions.empty() ? "" : actions[0]["text"];
  };
  std::set<std::string> kinds;
  for (const town::SpotFacts& spot : town.SpotsNear(kTokyo, 400)) {
    if (spot.greetings.empty() || !kinds.insert(spot.greetings).second) continue;
    SCOPED_TRACE(spot.name.en);
    for (const int64_t days : {1, 7}) {
      std::set<std::string> heard;
      for (int visit = 0; visit < 12; ++visit, call.now += days * kDay) {
        const std::string evening = greeting(spot);
        EXPECT_TRUE(heard.insert(evening).second) << evening;
        call.now += 9 * kMinute;
        EXPECT_EQ(greeting(spot), evening);
        call.english = true;
        EXPECT_NE(greeting(spot), evening);
        call.english = false;
        call.now += 2 * kMinute;
        EXPECT_NE(greeting(spot), evening) << "after midnight";
        call.now -= 11 * kMinute;
      }
    }
  }
  std::set<std::string> known;
  for (const auto& row : tables.greetings) known.insert(row.kind);
  EXPECT_EQ(kinds, known);
}

TEST_F(Rewards, AGoalCountsTheSpotsOfItsKind) {
  constexpr int kAPort = 59;
  const auto isOpen = [](const auto& s) { return s.opens < 0 && !s.visiting; };
  const auto isPort = [](const auto& s) { return s.fixture == town::kPortSpot; };
  const auto checkIn = [&](const town::SpotFacts& spot) {
    call.place = spot.point;
    Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", spot.id}});
  };
  call.now += 12 * kHour;
  EXPECT_EQ(Goal(kAPort), "0");
  checkIn(town.SpotsNear(kTokyo, 1, isOpen).at(0));
  EXPECT_EQ(Goal(kAPort), "0");
  const auto port = town.SpotsNear(kTokyo, 1, isPort).at(0);
  for (int day = 0; day < 2; ++day, call.now += kDay) {
    checkIn(port);
    EXPECT_EQ(Goal(kAPort), "1") << "each spot counts once";
  }
}

TEST_F(Rewards, EveryRallyGoesOnWhereverThePlayerIs) {
  const auto spots = town.SpotsNear(kTokyo, 1, [](const auto& s) { return s.opens < 0 && !s.visiting; });
  call.place = spots.at(0).point;
  Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", spots[0].id}});
  const json rallies = Ask(kSpotRoutes, "/my/stampRallies")["values"];
  for (const town::Place place : {kTokyo, town::Place{32.46, 139.77}}) {  // Tokyo, and a small island
    call.place = place;
    for (const json& rally : rallies) {
      call.query = {{"stampRallyId", rally["id"].dump()}};
      const json list = Ask(kSpotRoutes, "/my/stampRallies/spots")["values"];
      ASSERT_GE(list.size(), rally["requiredSpotCount"]) << rally["name"];
      const auto stamped = std::count_if(list.begin(), list.end(),
                                         [&](const json& spot) { return spot["id"] == spots[0].id; });
      EXPECT_EQ(stamped, rally["checkinedSpotCount"]) << rally["name"];
    }
  }
}

TEST_F(Rewards, SpotsKeepJapansHoursWhereverTheServerStands) {
  const auto spots = town.SpotsNear(kTokyo, 50);
  const auto shop = std::ranges::find_if(spots, [](const auto& s) { return s.opens > 0 && !s.visiting; });
  ASSERT_NE(shop, spots.end());
  call.place = shop->point;
  const auto checkIn = [&] { Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", shop->id}}); };
  int64_t midnight = kEvening + 10 * kMinute;
  InEachZone([&] {
    call.now = midnight + (shop->opens - 1) * kMinute;
    EXPECT_THROW(checkIn(), Refusal);
    call.now += kMinute;
    EXPECT_NO_THROW(checkIn());
    midnight += kDay;
  });
}

TEST_F(Rewards, AMarketIsOpenOnTheLastDayThatItNames) {
  const auto market = town.SpotsNear(kTokyo, 1, [](const auto& s) { return s.visiting; }).at(0);
  call.place = market.point;
  call.query = {{"spotIds[]", market.id}};
  const std::string end = Ask(kSpotRoutes, "/my/spots")["values"][0]["availablePeriodEndTime"];
  call.now = DayOf(std::stoll(end) / 1000) * kDay - kJapan + market.opens * kMinute;
  EXPECT_NO_THROW(Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", market.id}}));
}

// The check-in may have waited for a connection.
TEST_F(Rewards, ACheckInCountsWhenItWasMade) {
  const auto spots = town.SpotsNear(
      kTokyo, 1, [](const auto& s) { return s.opens > 0 && s.closes > s.opens && !s.visiting; });
  call.place = spots.at(0).point;
  const int64_t midnight = kEvening + 10 * kMinute, opens = midnight + spots[0].opens * kMinute,
                closes = midnight + spots[0].closes * kMinute;
  const struct {
    const char* what;
    int64_t made, arrives, counted;  // Unix times; counted = 0: the check-in is refused
  } cases[] = {{"in time", closes - kMinute, closes + 3 * kHour, closes - kMinute},
               {"days later", closes - kMinute, closes + 6 * kDay, closes - kMinute},
               {"too late", closes + kHour, closes + 3 * kHour, 0},
               {"long ago", closes - 30 * kDay, closes + kHour, 0},
               {"by a clock that is fast", opens + kDay, opens - kHour, 0},
               {"without a time", 0, opens + kHour, opens + kHour}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    store.Run("DELETE FROM checkins");
    const auto checkIn = [&] {
      return Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", spots[0].id}})["checkinTime"];
    };
    call.now = c.arrives;
    call.asked = c.made;
    if (c.counted == 0) {
      EXPECT_THROW(checkIn(), Refusal);
      continue;
    }
    EXPECT_EQ(checkIn(), std::to_string(c.counted * 1000));
    EXPECT_THROW(checkIn(), Refusal) << "once a day";
    call.asked = call.now = c.counted + kDay;
    EXPECT_NO_THROW(checkIn()) << "the day after it was made";
  }
}

TEST_F(Rewards, TheGiftOfADayIsToldOfUntilTheMapOpens) {
  const auto told = [&] {
    Login();
    const json letters = Ask(kPlayerRoutes, "/my/resumes")["messageBoxes"];
    if (letters.empty()) return std::string();
    const json present = Presents(call).at(0), &item = present["item"];
    const std::string gift = item.is_null() ? "あゆみ石×" + present["freeWalkStoneCount"].dump()
                                            : tables.TextOf(tables.Item(item["id"])->nameTextId).ja + "×1";
    EXPECT_THAT(letters[0]["description"].get<std::string>(), testing::HasSubstr(gift));
    return letters[0]["title"].get<std::string>();
  };
  EXPECT_EQ(told(), "") << "the first day has its own";
  for (const auto& [days, title] : {std::pair(1, "あなたへのプレゼント"), std::pair(5, "おかえりなさい")}) {
    call.now += days * kDay;
    EXPECT_EQ(told(), title);
    EXPECT_EQ(told(), title) << "the first answer may have been lost";
    Ask(kShopRoutes, "/my/walkStonesShop");
    EXPECT_EQ(told(), "");
  }
  call.now += kDay;
  EXPECT_NE(told(), "");
  for (const json& present : Presents(call)) call.Remove(kinds::kPresent, present["id"].get<std::string>());
  EXPECT_EQ(told(), "") << "the player has taken it";
}

// A second item with the same effect would be wasted, or widen the circle without limit.
TEST_F(Rewards, OneEffectOfAKindRunsAtATime) {
  constexpr int kSmallCandy = 500001000, kLargeCandy = 500001001, kLunch = 500001003, kCircle = 2;
  const double circle = CircleOf(call);
  for (const int item : {kSmallCandy, kLargeCandy, kLunch}) ChangeBag(call, item, 2);
  UseItem(call, kLargeCandy);
  for (const int item : {kSmallCandy, kLargeCandy}) {
    EXPECT_THROW(UseItem(call, item), Refusal);
    EXPECT_EQ(CountInBag(call, item), item == kSmallCandy ? 2 : 1);
  }
  call.player().free_stones = 1000;
  EXPECT_THROW(Ask(kShopRoutes, "/my/billingItemsShop", {{"id", kCircle}, {"count", 1}}, "POST"), Refusal);
  UseItem(call, kLunch);  // the lunch has two effects; only automatic painting is new
  EXPECT_EQ(EfficacyRecords(call).size(), 2);
  EXPECT_EQ(CircleOf(call), 1.5 * circle);
  EXPECT_EQ(CountInBag(call, kLargeCandy), 2) << "that of the set stays";
  call.now += kHour;
  EXPECT_EQ(CircleOf(call), circle) << "as long as the first";
  UseItem(call, kSmallCandy);
  EXPECT_EQ(CircleOf(call), circle + 10);
}

TEST_F(Rewards, WhatWasPaidForWhileTheSameRunsAddsItsTime) {
  constexpr int kAutoPaintForTwoHours = 6, kAutoPaintForHalfAnHour = 5;
  StartEfficacy(call, kAutoPaintForTwoHours);
  call.now += kHour;
  StartEfficacy(call, kAutoPaintForHalfAnHour);
  EXPECT_EQ(EfficacyRecords(call).size(), 1);
  call.now += kHour + kHour / 2 - 1;
  EXPECT_TRUE(HasEfficacy(call, rows::EfficacyKind::AutoPaint, call.now));
  call.now += 1;
  EXPECT_FALSE(HasEfficacy(call, rows::EfficacyKind::AutoPaint, call.now));
}

TEST_F(Rewards, WowPaintsWhatItHasOfferedWhateverHappensMeanwhile) {
  constexpr int kThreeTimesAsWide = 4;
  const std::vector<std::string> reach =
      town.BlocksTouched(kTokyo, 3 * tables.ranks[0].playerCircle * tables.Constant("WOW_RANGE_RATE"));
  StartEfficacy(call, kThreeTimesAsWide);
  const json offer = Ask(kBlockRoutes, "/my/states/happy", {}, "GET");
  EXPECT_EQ(offer["unpainted"], reach.size());
  PaintOwn();               // another device
  call.now += 3 * kHour;    // the wider circle has ended, and it is past midnight
  call.place.lat += .0002;  // the player walks on
  const json reply = Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}, {"offer", offer}}, "PUT");
  EXPECT_EQ(reply["reservedBlockIds"], json(reach));
  EXPECT_EQ(reply["useWowResult"]["painted"], reach.size() - 1);
  EXPECT_EQ(call.player().counters[Counter::BlockPaintCount], reach.size() - 1);
  EXPECT_EQ(call.player().last_wow, call.now) << "the gauge begins to fill with the use";
}

TEST_F(Rewards, AnInventedOfferOfWowBringsNothingMore) {
  constexpr int kThreeTimesAsWide = 4;
  StartEfficacy(call, kThreeTimesAsWide);
  const int64_t wide = call.now;
  call.now += 30 * kDay;
  const auto use = [&](json offer) {
    return Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}, {"offer", offer}}, "PUT");
  };
  const json here{{"lat", kTokyo.lat}, {"lng", kTokyo.lng}, {"time", call.now}};
  const auto with = [&](const char* member, json value) {
    json offer = here;
    offer[member] = value;
    return offer;
  };
  EXPECT_THROW(use(with("lat", 90)), Refusal);
  EXPECT_THROW(use(with("lat", nullptr)), json::exception);
  const size_t normal =
      town.BlocksTouched(kTokyo, tables.ranks[0].playerCircle * tables.Constant("WOW_RANGE_RATE")).size();
  for (const int64_t time : {wide, call.now + kDay, std::numeric_limits<int64_t>::max()}) {
    store.Run("DELETE FROM blocks");
    call.player() = {};
    EXPECT_EQ(use(with("time", time))["reservedBlockIds"].size(), normal) << time;
    EXPECT_EQ(call.player().last_wow, call.now);
  }
}

TEST_F(Rewards, WowIsOfUseForPaintedBlocksOnlyWhereFieldsAreRipe) {
  const int meadow = tables.Fixture({}, 1), field = tables.Fixture(rows::BlockFixtureType::HarvestField, 1);
  const struct {
    const char* what;
    int fixture;
    int64_t harvested;  // seconds ago; 0: never
    bool isOfUse;
  } cases[] = {{"painted", meadow, 0, false},
               {"ripe", field, 0, true},
               {"growing", field, kHour, false},
               {"has grown again", field, kDay / 2, true}};
  for (const auto& [what, fixture, harvested, isOfUse] : cases) {
    for (const std::string& id : town.BlocksTouched(kTokyo, 200)) {
      store.Run("INSERT OR REPLACE INTO blocks VALUES(?, ?, ?, ?, ?, ?)", call.playerId, id,
                BlockState::kPainted, id == own ? fixture : meadow, call.now - kDay,
                harvested != 0 ? call.now - harvested : 0);
    }
    EXPECT_EQ(Ask(kBlockRoutes, "/my/states/happy", {}, "GET")["useful"], int(isOfUse)) << what;
  }
}

// Where all is painted, only a free Wow is of use, and only as long as there is something to harvest.
TEST_F(Rewards, WowTakesNothingWhereItBringsNothing) {
  const auto use = [&](const char* type) {
    return Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", type}});
  };
  Player& player = call.player();
  player.experience = tables.ranks.back().rankExp;  // highest rank: the circle can't grow
  player.free_stones = 100;
  use("Wow");
  const int64_t used = player.last_wow;
  const auto takesNothing = [&](const char* type) {
    EXPECT_EQ(Ask(kBlockRoutes, "/my/states/happy", {}, "GET")["useful"], 0);
    EXPECT_THROW(use(type), Refusal);
    return player.free_stones == 100 && player.last_wow == used;
  };
  EXPECT_TRUE(takesNothing("WalkStone"));
  call.now += kDay / 2;  // Wow can be used for free again
  call.Put(kinds::kHarvest, std::to_string(DayOf(call.now)), 30);
  EXPECT_TRUE(takesNothing("Wow")) << "the harvest of the day is complete";
  call.Remove(kinds::kHarvest, std::to_string(DayOf(call.now)));
  EXPECT_GT(use("Wow")["walkStone"]["earned"], 0);
}

TEST_F(Rewards, NoEffectStartsOfWhichHalfWouldBeOver) {
  constexpr int kCandy = 500001000, kCircle = 2;
  ChangeBag(call, kCandy, 8);
  const struct {
    int64_t lasts;  // minutes
    std::function<void()> start;
  } kCases[] = {
      {120, [&] { Ask(kShopRoutes, "/my/billingItemsShop", {{"id", kCircle}, {"count", 1}}, "POST"); }},
      {30, [&] { UseItem(call, kCandy); }},
      {90, [&] { UseItem(call, kCandy, 3); }},
  };
  for (const auto& [lasts, start] : kCases) {
    call.player().free_stones = 100;
    call.now += kDay;
    call.asked = call.now - lasts * kMinute / 2;
    EXPECT_THROW(start(), Refusal) << lasts;
    ++call.asked;
    call.player().free_stones = 100;  // nothing rolls back here what a refused call has done
    start();
    call.now += lasts * kMinute - 1;
    EXPECT_EQ(EfficacyRecords(call).size(), 1) << "all of its time begins with the request";
    ++call.now;
    EXPECT_TRUE(EfficacyRecords(call).empty());
  }
}

// Wow recovers from the moment of the player's tap, even if the request had to wait for a connection.
TEST_F(Rewards, WowIsReadyAsLongAfterTheTapAsEver) {
  const int64_t recovery = tables.Constant("WOW_RECOVER_TIME");
  const auto use = [&] { Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}}); };
  call.asked = call.now - 10 * kHour;
  use();
  call.place.lat += .1;
  call.now = call.asked + recovery - 1;
  EXPECT_THROW(use(), Refusal);
  ++call.now;
  EXPECT_NO_THROW(use());
}

TEST_F(Rewards, WowVisitsAPaintedTownAndHarvestsItsRipeFields) {
  const auto use = [&] { return Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}}); };
  call.player().experience = tables.ranks.back().rankExp;  // highest rank: the circle can't grow
  use();
  call.now += kDay;
  const int64_t stones = call.player().free_stones, paints = call.player().counters[Counter::BlockPaintCount];
  const json reply = use();
  const int64_t earned = reply["walkStone"]["earned"];
  EXPECT_GT(earned, 0);
  EXPECT_EQ(call.player().free_stones, stones + earned);
  EXPECT_EQ(reply["playerUpdates"]["harvest"]["earned"], earned);
  EXPECT_EQ(call.player().counters[Counter::BlockPaintCount], paints);
  EXPECT_FALSE(reply["reservedBlockIds"].empty());
  for (const std::string id : reply["reservedBlockIds"]) EXPECT_EQ(LoadBlock(call, id).visited, call.now);
}

TEST_F(Rewards, WowReachesFurtherFromAWiderCircle) {
  constexpr int kThreeTimesAsWide = 4;
  const double circle = tables.ranks[0].playerCircle;
  for (const int width : {1, 3}) {
    call.playerId = "as wide as " + std::to_string(width);
    call.loaded.emplace();
    if (width == 3) StartEfficacy(call, kThreeTimesAsWide);
    EXPECT_EQ(Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}})["reservedBlockIds"],
              json(town.BlocksTouched(kTokyo, width * circle * 5)));
  }
}

// The request may have waited for a connection until the wider circle had ended.
TEST_F(Rewards, WhatIsAskedForInAWiderCircleReachesAsFar) {
  constexpr int kThreeTimesAsWide = 4;
  const double circle = tables.ranks[0].playerCircle;
  const auto spot = town.SpotsNear(kTokyo, 1, [](const auto& s) { return s.opens < 0 && !s.visiting; }).at(0);
  const auto checkIn = [&] { Ask(kSpotRoutes, "/my/spots/checkin", {{"spotId", spot.id}}); };
  StartEfficacy(call, kThreeTimesAsWide);
  const int64_t begin = call.now;
  for (const bool isWide : {false, true}) {
    call.now = begin + kDay;
    call.asked = isWide ? begin : call.now;
    call.place = town::ToPlace(town::FromPlace(spot.point) + town::Vec(70 + 2 * circle, 0));
    if (isWide) {
      EXPECT_NO_THROW(checkIn());
    } else {
      EXPECT_THROW(checkIn(), Refusal);
    }
    call.place = {35 + isWide * .1, 139};
    EXPECT_EQ(Ask(kBlockRoutes, "/my/states/happy", {{"useWowType", "Wow"}})["reservedBlockIds"],
              json(town.BlocksTouched(call.place, (isWide ? 3 : 1) * circle * 5)));
    call.player().last_wow = 0;
  }
}

TEST_F(Rewards, FieldsStayRipeOnceTheHarvestOfTheDayIsComplete) {
  const int field = tables.Fixture(rows::BlockFixtureType::HarvestField, 1);
  store.Run("INSERT INTO blocks VALUES('aoi', ?, ?, ?, ?, 0)", own, BlockState::kPainted, field, call.now);
  const auto harvest = [&] {
    return Ask(kBlockRoutes, "/my/states/tap", {{"blockIds", {own}}})["blocks"][0];
  };
  call.Put(kinds::kHarvest, std::to_string(DayOf(call.now)), 30);
  EXPECT_TRUE(harvest()["harvestReward"].is_null());
  call.now += 10 * kMinute;  // midnight
  EXPECT_FALSE(harvest()["harvestReward"].is_null());
  EXPECT_TRUE(harvest()["harvestReward"].is_null()) << "it has to grow again";
}

// An older version of the game may be played in the world of a newer one.
TEST_F(Rewards, APlayerKeepsWhatOnlyANewerVersionKnows) {
  call.SavePlayer();
  store.Run("UPDATE players SET record = json_set(record, '$.kites', 7)");
  call.loaded.reset();
  call.player();
  EXPECT_FALSE(call.HasChangedPlayer());
  call.player().free_stones = 5;
  EXPECT_TRUE(call.HasChangedPlayer());
  call.SavePlayer();
  auto row = store.Query("SELECT record ->> '$.kites', record ->> '$.free_stones' FROM players");
  ASSERT_TRUE(row.Next());
  EXPECT_EQ(row.Number(0), 7);
  EXPECT_EQ(row.Number(1), 5);
}

// The reward depends only on whether the player has walked there, not on how the block is painted.
TEST_F(Rewards, WhatIsWalkedCountsInFullAllElseATenth) {
  using Ids = std::vector<std::string>;
  const auto ask = [&](const char* how, json body) {
    return Ask(kBlockRoutes, std::string("/my/states/") + how, std::move(body));
  };
  const auto ride = [&](const Ids& ids) { EXPECT_TRUE(Pass(call, ids, call.now, Touch::Pass).empty()); };
  const struct {
    const char* how;
    bool isWalked;
    std::function<json(const Ids&)> paint;  // paints the given blocks, or others, which it returns
  } cases[] = {
      {"a visit", true, [&](const Ids& ids) { return ask("visit", {{"blockIds", ids}}); }},
      {"from afar", false,
       [&](const Ids& ids) {
         PaintOwn();
         return ask("remote", {{"blockIds", ids}});
       }},
      {"somewhere", false, [&](const Ids&) { return ask("random", {})["blocks"]; }},
      {"Wow", false, [&](const Ids&) { return ask("happy", {{"useWowType", "Wow"}})["reservedBlockIds"]; }},
      {"a batch after a ride", false,
       [&](const Ids& ids) {
         ride(ids);
         return PaintReserved(call, 1000);
       }},
      {"a walk with the game closed", true, [&](const Ids& ids) { return Pass(call, ids, call.now); }},
      {"a tap after a ride", false,
       [&](const Ids& ids) {
         ride(ids);
         return ask("tap", {{"blockIds", ids}});
       }},
      {"a walk after a ride", true,
       [&](const Ids& ids) {
         ride(ids);
         return ask("visit", {{"blockIds", ids}});
       }},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.how);
    call.playerId = c.how;
    call.loaded.emplace();
    const Ids near = Surroundings(20);
    call.player().points = call.player().free_stones = 10'000;
    const json others = c.paint(near);
    int64_t worth = 0;
    for (const json& block : others.is_array() ? others : json(near)) {
      const std::string id = block.is_string() ? block : block["blockId"];
      EXPECT_EQ(LoadBlock(call, id).number, BlockState::kPainted);
      const int64_t all = ExperienceOf(*town.FindBlock(id));
      worth += c.isWalked ? all : (all + 9) / 10;
    }
    EXPECT_EQ(call.player().experience, worth);
  }
}

// A player who spends everything must not finish the game before the first evening.
TEST_F(Rewards, AFirstDayOnWhichAllStonesAreSpentOnRefillsEndsBelowRank15) {
  constexpr int kRefill = 3, kGoals = 6;  // the refill's id in the shop; number of goal categories
  call.player().greeted_on = DayOf(call.now);
  Welcome(call);
  std::set<std::string> walked;
  for (int metres = 0; metres < 4000; metres += 20, call.now += 15, call.place.lat += 20 / 111'200.) {
    std::vector<std::string> ids = town.BlocksTouched(call.place, CircleOf(call));
    std::erase_if(ids, [&](const std::string& id) { return !walked.insert(id).second; });
    if (!ids.empty()) Ask(kBlockRoutes, "/my/states/visit", {{"blockIds", ids}});
    Ask(kPlayerRoutes, "/my/speeds");
  }
  std::deque<std::string> others;  // neighbours of painted blocks
  const auto add = [&](const std::string& painted) {
    for (const std::string& id : town.BlocksBeside(painted))
      if (walked.insert(id).second) others.push_back(id);
  };
  for (const std::string& id : std::set(walked)) add(id);
  int refills = 0;
  for (bool isBought = true; isBought; refills += isBought) {
    while (PointsOf(call) >= PriceOf(*town.FindBlock(others.front()))) {
      Ask(kBlockRoutes, "/my/states/remote", {{"blockIds", {others.front()}}});
      add(others.front());
      others.pop_front();
    }
    TakePresents();
    Ask(kInboxRoutes, "/my/messageBoxes/receiveAll");
    for (int kind = 0; kind < kGoals; ++kind)
      while (Ask(kAchievementRoutes, "/my/unlockStatuses/receiveAll",
                 {{"category", kind}})["walkStone"]["earned"] > 0) {
      }
    isBought = call.player().free_stones >= tables.ItemProduct("qmp_charge")->purchasePrice;
    if (isBought) Ask(kShopRoutes, "/my/billingItemsShop", {{"id", kRefill}, {"count", 1}}, "POST");
  }
  EXPECT_GT(refills, 10);
  EXPECT_LT(tables.RankAt(call.player().experience).rank, 15);
}

// Each way of painting opens the same boxes at the same time, so that their random content is the same. From
// afar, the total must be exactly a tenth, despite rounding.
TEST_F(Rewards, BoxesFarFromOnesFeetHoldATenthOfTheirStones) {
  for (const bool isBagFull : {false, true}) {
    const auto open = [&](const std::string& how) {
      call.playerId = how + (isBagFull ? ", can't carry more" : "");
      call.loaded.emplace().points = 1'000'000;
      const auto ids = Surroundings(1000);
      if (how == "remote") PaintOwn();
      for (const auto& item : tables.goods) {
        if (isBagFull) ChangeBag(call, item.id, item.limitCount);
      }
      const int64_t before = call.player().free_stones;
      int64_t told = 0;
      if (how == "unseen") {
        Painting painting(call, Painting::kNothing);
        for (const std::string& id : ids) painting.Apply(id, Touch::Paint);
        painting.Finish();
        for (const json& present : Presents(call))
          told += present["freeWalkStoneCount"].is_null() ? 0 : present["freeWalkStoneCount"].get<int64_t>();
        return told;
      }
      const json reply = Ask(kBlockRoutes, "/my/states/" + how, {{"blockIds", ids}});
      for (const json& block : reply["blocks"]) {
        if (const json& box = block["criterionBoxReward"]; !box.is_null())
          told += box["freeWalkStoneCount"].get<int64_t>();
      }
      const int64_t ofRanks = reply["walkStone"]["earned"];
      EXPECT_EQ(call.player().free_stones - before, told + ofRanks);
      return told;
    };
    const int64_t all = open("visit");
    EXPECT_GT(all, 30);
    EXPECT_EQ(open("remote"), all / 10);
    EXPECT_EQ(open("unseen"), all / 10);
  }
}

TEST_F(Rewards, ThingsAreNewOnce) {
  constexpr int kPebble = 500004001;
  for (const bool isNew : {true, false, false}) EXPECT_EQ(GiveItem(call, kPebble, 1)["isNew"], isNew);
}

TEST_F(Rewards, OfSeveralRanksAtOnceTheLastIsTheNewest) {
  call.english = true;
  AddExperience(call, tables.ranks[19].rankExp);
  std::vector<int> ranks;
  for (const json& message : Messages(call)) {
    const std::string title = message["title"];
    ranks.push_back(std::stoi(title.substr(title.rfind(' '))));
  }
  EXPECT_EQ(ranks.size(), 19);
  EXPECT_TRUE(std::ranges::is_sorted(ranks, std::greater()));
}

TEST_F(Rewards, AllNotesOfAPlayerMayStandInOnePlace) {
  call.player().notes_left = 60;
  const json note{{"title", "桜"}, {"location", {{"lat", kTokyo.lat}, {"lng", kTokyo.lng}}}};
  while (call.player().notes_left > 0) Ask(kNoteRoutes, "/my/notes", note, "POST");
  EXPECT_EQ(Ask(kNoteRoutes, "/my/notes")["totalCount"], 60);
}

// The player leaves one note, and then writes a diary in the next street.
TEST_F(Rewards, TheMapShowsTheNewestNotesOfAPlace) {
  call.player().notes_left = 42;
  const auto write = [&](double north) {
    ++call.now;
    return Ask(kNoteRoutes, "/my/notes", {{"location", {{"lat", kTokyo.lat + north}, {"lng", kTokyo.lng}}}},
               "POST")["note"];
  };
  std::set<json> wanted{write(.0005)["id"]};  // 55 metres away
  json last;
  for (int i = 0; i < 40; ++i) last = write(0);
  wanted.insert(last["id"]);
  const json tile = last["noteLocation"]["tiles"][0];
  call.path = {tile["z"].dump(), tile["x"].dump(), tile["y"].dump()};
  const json reply = Ask(kNoteRoutes, "/my/tiles/*/*/*");
  std::set<json> shown;
  for (const json& note : reply["notes"]) shown.insert(note["id"]);
  EXPECT_TRUE(std::ranges::includes(shown, wanted));
  EXPECT_LT(shown.size(), 10u);
}

// The player writes three notes in one quarter and one in another, and gives each its own date.
TEST_F(Rewards, NotesAreSortedByWhatThePlayerReads) {
  const town::Place kOsaka{34.7025, 135.4959};
  int64_t date = 0;
  for (const auto& [title, place] :
       {std::pair("banana", kTokyo), {"Apple", kOsaka}, {"", kTokyo}, {"cherry", kTokyo}}) {
    const int64_t userDate = call.now - ++date * kDay;
    ++call.player().notes_left;
    Ask(kNoteRoutes, "/my/notes",
        {{"title", title}, {"userDate", userDate}, {"location", {{"lat", place.lat}, {"lng", place.lng}}}},
        "POST");
    ++call.now;
  }
  for (const auto& [order, titles] : {std::pair("title", "Apple,banana,cherry,,"),
                                      {"location", "banana,,cherry,Apple,"},
                                      {"userDateDesc", "banana,Apple,,cherry,"},
                                      {"updatedDesc", "cherry,,Apple,banana,"}}) {
    call.query = {{"_sort", order}};
    const json notes = Ask(kNoteRoutes, "/my/notes", {}, "GET");
    std::string found;
    for (const json& note : notes["values"]) found += note["title"].get<std::string>() + ",";
    EXPECT_EQ(found, titles) << order;
  }
}

TEST_F(Rewards, APictureStaysAsLongAsANoteShowsIt) {
  store.Run("INSERT INTO things VALUES(?, ?, 'cat', 'x')", call.playerId, kinds::kImage.name);
  call.player().notes_left = 2;
  std::vector<std::string> notes;
  for (int i = 0; i < 2; ++i)
    notes.push_back(Ask(kNoteRoutes, "/my/notes",
                        {{"imageId", "cat"}, {"location", {{"lat", kTokyo.lat}, {"lng", kTokyo.lng}}}},
                        "POST")["note"]["id"]);
  const auto isThere = [&] {
    return store.Query("SELECT 1 FROM things WHERE kind = ?", kinds::kImage.name).Next();
  };
  for (const std::string& note : notes) {
    EXPECT_TRUE(isThere());
    call.path = {note};
    Ask(kNoteRoutes, "/my/notes/*", {}, "DELETE");
  }
  EXPECT_FALSE(isThere());
}

TEST_F(Rewards, AGoalPromisesABadgeThatThePlayerDoesNotHave) {
  const json own = Ask(kPlayerRoutes, "/my/appeals")["values"];
  for (const auto& goal : tables.achievements)
    EXPECT_EQ(std::ranges::count(own, json(goal.appealId)), 0) << goal.id;

  const auto yearly = std::ranges::find_if(
      tables.achievements, [](const auto& goal) { return goal.appealId != 0 && goal.start != 0; });
  ASSERT_NE(yearly, tables.achievements.end());
  call.Put(kinds::kAchievement, std::to_string(yearly->id), yearly->start - 1);
  call.Put(kinds::kAchievement, yearly->requiredAchievementUnlockIds, yearly->start);
  call.now = yearly->start;
  const json goals = Ask(kAchievementRoutes, "/my/unlockStatuses")["values"];
  const auto again = std::ranges::find(goals, json(yearly->id),
                                       [](const json& goal) { return goal["achievementUnlockId"]; });
  ASSERT_NE(again, goals.end());
  EXPECT_TRUE((*again)["receivedEarlier"]) << "from last year";
}

TEST_F(Rewards, RalliesAndLettersAreToldInThePlayersLanguage) {
  CongratulateOnRank(call, 2);
  const auto texts = [&](bool english) {
    call.english = english;
    std::set<std::string> all;
    const json rallies = Ask(kSpotRoutes, "/my/stampRallies");
    for (const json& rally : rallies["values"]) all.insert({rally["name"], rally["description"]});
    for (const json& message : Messages(call)) all.insert({message["title"], message["description"]});
    return all;
  };
  for (const std::string& text : texts(true))
    EXPECT_TRUE(std::ranges::all_of(text, [](char c) { return c >= ' ' || c == '\n'; })) << text;
  for (const std::string& text : texts(false)) EXPECT_LT(text[0], 0) << text;
}

}  // namespace
