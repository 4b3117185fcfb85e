// The way that a player walks, told by reports of the moment and by records of an earlier time.
#include <gtest/gtest.h>

#include "server/painting.h"
#include "server/reserved.h"
#include "server/walk.h"
#include "tests/server/walking_player.h"

using namespace server;

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
struct Way : testing::Test, WalkingPlayer {
  void ExpectWalked(double seconds) {
    EXPECT_NEAR(double(call.player().distance), seconds * kPace, 60)
        << "but for a few steps at each turn and end";
  }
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

// Few points tell of it: the others were counted before, or the watch makes none.
TEST_F(Way, OfARunnerWhoTurnsCountsUpToTheTurn) {
  for (isOpen = false; const double pace : {3, 4}) {
    SCOPED_TRACE(pace);
    const int64_t before = call.player().distance;
    json there = Walk(kMinute, pace), points = {there.front(), there.back()};
    for (int i = 0; i < 2; ++i) points.push_back(Walk(30, -pace).back());
    Tell(points);
    EXPECT_NEAR(double(call.player().distance - before), 120 * pace, 5);
    for (const std::string& id : town.BlocksTouched({points[1]["lat"], points[1]["lng"]}, 20))
      EXPECT_EQ(LoadBlock(call, id).number, BlockState::kPainted) << id;
  }
}

// However its clock goes, the circle of the game was where it says.
TEST_F(Way, WithTheGameOpenPaintsWhereverTheCircleWas) {
  json points;
  for (const double east : {0, 200, 0}) {
    points.push_back(Walk(10, 0)[0]);
    points.back()["lng"] = call.place.lng + east / 90'000;
    points.back()["timestamp"] = (call.now + kHour) * 1000;
  }
  Tell(points);
  for (const std::string& id : town.BlocksTouched({points[1]["lat"], points[1]["lng"]}, 20))
    EXPECT_NE(LoadBlock(call, id).visited, 0) << id;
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

// Whatever tells of it in which order, and how often.
TEST_F(Way, CountsOnceAndPaintsAllInEachForm) {
  constexpr int kPoints = 120;
  using Part = std::function<bool(int)>;
  const auto from = [](int begin, int end) {
    return [=](int point) { return begin <= point && point < end; };
  };
  const Part all = from(0, kPoints), odd = [](int point) { return point % 2 == 1; },
             even = [](int point) { return point % 2 == 0; }, few = [](int point) { return point % 17 == 0; };
  const struct {
    const char* name;
    std::vector<Part> parts;
    bool isReported = false;  // with the game open, before
  } cases[] = {{"at once", {all}},
               {"twice", {all, all}},
               {"the second half first", {from(60, kPoints), from(0, 60)}},
               {"the middle last", {from(0, 50), from(62, kPoints), from(50, 62)}},
               {"parts that overlap", {from(0, 70), from(40, 90), from(20, kPoints)}},
               {"every other point, and then the others", {odd, even}},
               {"few points, and then all", {few, all}},
               {"all points, and then few", {all, few}},
               {"after reports", {all}, true},
               {"in parts after reports", {from(0, 50), from(62, kPoints), from(50, 62), few}, true}};
  std::vector<std::string> whole;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    WalkingPlayer player;
    player.isOpen = false;
    json points = json::array();
    for (int minute = 0; minute < 20; ++minute) {
      for (const json& point : player.Walk(kMinute)) points.push_back(point);
      if (c.isReported) player.Report();
    }
    ASSERT_EQ(points.size(), kPoints);
    player.call.now += kHour;
    for (const Part& part : c.parts) {
      json told = json::array();
      for (int point = 0; point < kPoints; ++point)
        if (part(point)) told.push_back(points[point]);
      player.Tell(told);
    }
    EXPECT_NEAR(double(player.call.player().distance), 20 * kMinute * kPace, 60);
    std::vector<std::string> painted;
    for (auto row = player.store.Query("SELECT block FROM blocks WHERE state = 2 ORDER BY block");
         row.Next();)
      painted.push_back(row.Text(0));
    if (whole.empty()) whole = painted;
    EXPECT_EQ(painted, whole);
  }
}

// The server may hear of the player seldom: the longer the pause, the slower is a walk.
TEST_F(Way, WithASlowPhoneCounts) {
  const struct {
    int64_t seconds;
    double pace;
    bool isWalk;
  } cases[] = {{121, 3, true},  {121, 6, false},  {290, 4, true},
               {290, 6, false}, {600, 1.4, true}, {600, 3, false}};
  for (const auto& [seconds, pace, isWalk] : cases) {
    const int64_t before = call.player().distance;
    Walk(seconds / 10 * 10, pace);
    call.now += seconds % 10;
    Report();
    EXPECT_NEAR(double(call.player().distance - before), isWalk ? pace * double(seconds) : 0, pace * 10)
        << pace << " m/s for " << seconds << " s";
  }
}

// It is ten minutes to midnight in Japan.
TEST_F(Way, CountsForTheDayOnWhichOneWalked) {
  isOpen = false;
  const json points = Walk(20 * kMinute);
  call.now += 8 * kHour;
  Tell(points);
  ExpectWalked(20 * kMinute);
  EXPECT_NEAR(double(WalkedToday(call)), 10 * kMinute * kPace, 30);
  Open();
  Walk(kMinute);
  Report();
  EXPECT_NEAR(double(WalkedToday(call)), 11 * kMinute * kPace, 30);
  call.now += kDay;
  EXPECT_EQ(WalkedToday(call), 0);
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
