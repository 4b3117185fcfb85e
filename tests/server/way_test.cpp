// The way that a player walks, told by reports of the moment and by records of an earlier time.
#include <gtest/gtest.h>

#include "framework/text/sha256.h"
#include "server/painting.h"
#include "server/reserved.h"
#include "server/routes/routes.h"

using namespace server;

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr double kPace = 1.4;

struct Way : testing::Test {
  Way() {
    call.player_id = "aoi";
    call.place = {35.6812, 139.7671};
    call.loaded.emplace();
    store.Run("INSERT INTO accounts VALUES('Anonymous', 'AA', 1, 'secret')");
    store.Run("INSERT INTO players VALUES('aoi', 'Anonymous', 'AA', '', 'session', 0, '{}')");
    Open();
  }
  json Ask(const std::vector<Route>& routes, const std::string& path, json body = {}) {
    call.body = std::move(body);
    return json::parse(std::ranges::find(routes, path, &Route::path)->handle(call).text);
  }
  void Open() {
    Ask(kAccountRoutes, "/login",
        {{"refreshUuid", true},
         {"accountProviderId", "Anonymous"},
         {"hashedAccountId", "AA"},
         {"nonce", "1"},
         {"signature", framework::Sha256("AnonymousAAsecret1")}});
  }
  void Report() { Ask(kPlayerRoutes, "/my/speeds"); }
  // To the north, with a point every ten seconds.
  json Walk(int64_t seconds, double pace = kPace) {
    json points = json::array();
    for (const int64_t end = call.now + seconds; call.now < end;) {
      call.now += 10;
      call.place.lat += 10 * pace / 110'950;
      points.push_back({{"lat", call.place.lat},
                        {"lng", call.place.lng},
                        {"timestamp", call.now * 1000},
                        {"radius", 20},
                        {"foreground", isOpen}});
    }
    return points;
  }
  json Tell(const json& points) { return Ask(kBlockRoutes, "/my/states/bgVisit", {{"visitPoints", points}}); }
  void ExpectWalked(double seconds) {
    EXPECT_NEAR(double(call.player().distance), seconds * kPace, 60)
        << "but for a few steps at each turn and end";
  }

  Store store{""};
  town::Town town;
  Tables tables{MASTERDATA_FOLDER};
  Call call{store, town, tables, 1'800'024'600};
  bool isOpen = true;  // the game
};

TEST_F(Way, OfTheLastMinuteCountsAfterARestart) {
  Walk(kMinute);
  Report();
  const json rest = Walk(kMinute);
  call.now += kHour;
  Open();
  Report();
  EXPECT_NEAR(double(call.player().distance), 84, 2);
  for (int attempt = 0; attempt < 2; ++attempt) {
    Tell(rest);
    EXPECT_NEAR(double(call.player().distance), 168, 3);
  }
}

TEST_F(Way, WithoutAConnectionCountsWithItsTurnsWhoeverTellsOfItFirst) {
  for (const bool isReportFirst : {false, true}) {
    SCOPED_TRACE(isReportFirst);
    call.player().distance = 0;
    const json there = Walk(5 * kMinute), back = Walk(3 * kMinute, -kPace);
    if (isReportFirst) Report();
    for (const json& part : {there, back, there}) Tell(part);
    Report();
    ExpectWalked(8 * kMinute);
  }
}

// With a watch, while the game stands at home and tells so.
TEST_F(Way, WithTheGameClosedCountsOnce) {
  isOpen = false;
  const town::Place home = call.place;
  const json first = Walk(10 * kMinute), second = Walk(10 * kMinute), third = Walk(10 * kMinute);
  call.place = home;
  call.now -= 30 * kMinute;
  for (int minute = 0; minute <= 30; ++minute, call.now += kMinute) Report();
  const auto join = [](json one, const json& other) {
    one.insert(one.end(), other.begin(), other.end());
    return one;
  };
  EXPECT_GT(Tell(join(second, third))["metres"], 0);
  ExpectWalked(20 * kMinute);
  const json twice = Tell(join(second, third));
  EXPECT_EQ(twice["metres"], 0);
  EXPECT_TRUE(twice["reservedBlockIds"].empty());
  Tell(join(first, second));
  ExpectWalked(30 * kMinute);
}

// A hundred blocks a day are free. The others wait for another walk, not for the same one on another day.
TEST_F(Way, ToldAgainTheNextDayPaintsNothing) {
  isOpen = false;
  json points = Walk(10 * kMinute);
  for (json& point : points) point["radius"] = 300;
  const json first = Tell(points);
  const size_t waiting = ReservedBlocks(call).size();
  ASSERT_GT(waiting, 0);
  EXPECT_EQ(first["waiting"], waiting);
  const std::string block = town.BlocksTouched({points[0]["lat"], points[0]["lng"]}, 20)[0];
  const int64_t visited = LoadBlock(call, block).visited;
  call.now += kDay;
  Tell(points);
  EXPECT_EQ(ReservedBlocks(call).size(), waiting);
  EXPECT_EQ(LoadBlock(call, block).visited, visited);
}

TEST_F(Way, OfARideOrOfATremblingPositionDoesNotCount) {
  for (const bool isTold : {false, true}) {
    SCOPED_TRACE(isTold ? "told later" : "reported");
    json points;
    for (int i = 0; i < 60; ++i) {
      const json step = Walk(10, i % 2 == 0 ? .8 : -.8);
      isTold ? void(points.push_back(step[0])) : Report();
    }
    if (isTold) Tell(points);
    EXPECT_EQ(call.player().distance, 0) << "at a window";
    isTold ? void(Tell(Walk(10 * kMinute, 20))) : (Walk(kMinute, 20), Report());
    EXPECT_EQ(call.player().distance, 0) << "on a train";
  }
}

// Of the year's events, say.
TEST_F(Way, FromBeforeAnEventDoesNotCountForIt) {
  auto& event = tables.achievements[0];
  const json before = Walk(10 * kMinute);
  event.start = call.now + 1;
  event.end = call.now + kDay;
  call.now += kMinute;
  Open();
  Report();
  Tell(before);
  ExpectWalked(10 * kMinute);
  EXPECT_EQ(call.player().starts.at(event.start), call.player().distance);
}

}  // namespace
