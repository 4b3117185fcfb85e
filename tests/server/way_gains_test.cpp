// Tests the metres and blocks that a way brings. They must not depend on how and when the game reports it.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <chrono>
#include <random>

#include "server/way_gains.h"
#include "tests/server/walking_player.h"
#include "tests/support/ways.h"

using namespace server;

namespace {

constexpr int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

struct Told : WalkingPlayer {
  int64_t metres() { return call.player().distance; }
  std::vector<std::string> With(int state) {
    std::vector<std::string> ids;
    for (auto row = store.Query("SELECT block FROM blocks WHERE state = ? ORDER BY block", state);
         row.Next();)
      ids.push_back(row.Text(0));
    return ids;
  }
  std::vector<std::string> Painted() { return With(BlockState::kPainted); }
};

// Returns the positions that the game would report: one every three seconds, or fewer if the device has
// fewer.
json PointsOf(const ways::Way& way, int64_t begin, bool isOpen) {
  constexpr int kStep = 3;
  json points = json::array();
  int last = -kStep;
  for (const auto& [second, lat, lng] : way.Positions()) {
    if (second < last + kStep) continue;
    last = second;
    points.push_back({{"lat", lat},
                      {"lng", lng},
                      {"timestamp", (begin + second) * 1000},
                      {"radius", 30},
                      {"foreground", isOpen}});
  }
  return points;
}

std::vector<json> Split(const json& points, size_t size) {
  std::vector<json> parts;
  for (size_t i = 0; i < points.size(); i += size)
    parts.emplace_back(
        json(points.begin() + ptrdiff_t(i), points.begin() + ptrdiff_t(std::min(points.size(), i + size))));
  return parts;
}

struct EachWay : testing::TestWithParam<ways::Way> {};

TEST_P(EachWay, BringsTheSameInWhicheverPartsItIsTold) {
  const ways::Way& way = GetParam();
  const bool isWalk = way.kind == ways::Kind::Walk, isGood = way.wanders <= 5 && way.trembles <= 5;
  using Parts = std::vector<json>;
  const struct {
    const char* name;
    size_t size;
    std::function<void(Parts&)> arrange = [](Parts&) {};
    bool isLive = false;
  } cases[] = {
      {"a file", 200},
      {"live", 20, [](Parts&) {}, true},
      {"a file, twice", 200, [](Parts& parts) { parts.insert(parts.end(), parts.begin(), parts.end()); }},
      {"backwards", 20, [](Parts& parts) { std::ranges::reverse(parts); }},
      {"mixed", 20, [](Parts& parts) { std::ranges::shuffle(parts, std::mt19937(1)); }}};
  // Metres that a lasting error of the positions has added are kept, even if later parts of the way reveal
  // the error.
  const double doubtful = way.follows < 1 ? 100 : 0;
  std::optional<int64_t> metres;
  std::vector<std::string> reached;
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    Told player;
    player.isOpen = c.isLive;
    const int64_t end = player.call.now + way.seconds;
    Parts parts = Split(PointsOf(way, player.call.now, c.isLive), c.size);
    c.arrange(parts);
    for (const json& part : parts) {
      player.call.now = c.isLive ? part.back()["timestamp"].get<int64_t>() / 1000 : end + kHour;
      player.Tell(part);
      if (c.isLive) player.Report();
    }
    player.call.now = end + kHour;
    player.Report();
    if (!metres) {
      metres = player.metres();
      reached = player.Painted();
    }
    EXPECT_NEAR(double(player.metres()), double(*metres), way.metres / 100 + doubtful);
    if (!isWalk || !isGood) continue;
    std::vector<std::string> others;
    std::ranges::set_symmetric_difference(player.Painted(), reached, std::back_inserter(others));
    EXPECT_LE(others.size(), 1) << "at the rim of the circle";
  }
  const bool isLost = way.name == "to and fro, 20 m";  // the error of the positions is as large as the way
  const bool counts = isWalk || way.kind == ways::Kind::Trip;
  EXPECT_GE(double(*metres), counts ? way.metres*(isLost ? .4 : .78) : 0);
  const double most = counts ? 1.1 : way.kind == ways::Kind::Ride ? .1 : 0;
  EXPECT_LT(double(*metres), way.metres* most + 25);
}

INSTANTIATE_TEST_SUITE_P(All, EachWay, testing::ValuesIn(ways::All()), [](const auto& info) {
  std::string name = info.param.name;
  std::erase_if(name, [](char c) { return std::isalnum(c) == 0; });
  return name;
});

struct Way : testing::Test, Told {
  Way() { call.now += 8 * kHour; }  // the walks begin in the morning
  // Records a walk to the north with a watch. It is reported later.
  json Record(int64_t seconds, double pace = kPace) {
    isOpen = false;
    return Walk(seconds, pace);
  }
  void TellAll(const json& points) {
    for (const json& part : Split(points, 200)) Tell(part);
    call.now += kHour;
    Report();
  }
};

// A ride looks like a run for its first seconds.
TEST_F(Way, OnABicycleCountsAtNoMoment) {
  for (const json& part : Split(PointsOf(ways::Named("bicycle, 7 m/s"), call.now, true), 4)) {
    call.now = part.back()["timestamp"].get<int64_t>() / 1000;
    Tell(part);
    ASSERT_EQ(metres(), 0);
  }
}

// Each position is off by some metres in another direction. What follows the rest tells nothing about it.
TEST_F(Way, AtRestBringsNothingWhateverFollows) {
  constexpr int kRest = 10 * kMinute, kAll = 13 * kMinute, kStep = 3;
  std::minstd_rand random;
  for (const double trembles : {3, 6, 10}) {
    for (const double pace : {9., 1.4}) {
      SCOPED_TRACE(fmt::format("{} m/s, off by {} m", pace, trembles));
      std::normal_distribution<double> error(0, trembles / 111'000);
      const int64_t before = metres();
      json points = json::array();
      for (int second = 0; second < kAll; second += kStep)
        points.push_back(
            {{"lat", call.place.lat + std::max(0, second - kRest) * pace / 111'000 + error(random)},
             {"lng", call.place.lng + error(random)},
             {"timestamp", (call.now + second) * 1000},
             {"radius", 30},
             {"foreground", false}});
      call.now += kAll;
      TellAll(points);
      const double walked = pace < 2 ? pace * (kAll - kRest) : 0;
      EXPECT_NEAR(double(metres() - before), walked, 30 + walked / 4);
      call.now += kDay;
    }
  }
}

// Between two rides, a car creeps as fast as somebody runs.
TEST_F(Way, InATrafficJamCountsAtNoMoment) {
  for (const double pace : {12, 4, 12}) {
    Tell(Walk(170, pace));
    EXPECT_EQ(metres(), 0) << pace;
  }
}

TEST_F(Way, IsKnownAtTheNextReport) {
  constexpr double kRun = 4;
  Tell(Walk(2 * kMinute, kRun));
  const json report = Ask(kPlayerRoutes, "/my/speeds");
  EXPECT_NEAR(std::stod(report["addedMoveDistance"].get<std::string>()), 2 * kMinute * kRun, 50);
  EXPECT_EQ(report["totalMoveDistance"], report["addedMoveDistance"]);
  EXPECT_EQ(report["todayMoveDistance"], report["addedMoveDistance"]);
  EXPECT_GT(report["addedQmp"], 0);
  EXPECT_NEAR(report["averageSpeed"], kRun, .1);
  EXPECT_TRUE(report["validSpeed"]);
  EXPECT_EQ(Ask(kPlayerRoutes, "/my/speeds")["addedMoveDistance"], "0");
  Tell(Walk(2 * kMinute, 15));
  EXPECT_FALSE(Ask(kPlayerRoutes, "/my/speeds")["validSpeed"]);
}

// The player may have walked through the gap, so its blocks could still be added by a later report.
TEST_F(Way, TellsOfTheBlocksInAGapWithTheReportThatCountsThem) {
  json points = Record(10 * kMinute);
  Record(8 * kMinute);
  for (const json& point : Record(10 * kMinute)) points.push_back(point);
  Tell(points);
  const size_t before = Painted().size();
  for (const std::string& id : town.BlocksTouched(call.place, 3000)) {
    const town::RegionFacts quarter = town::RegionsAround(town.FindBlock(id)->quarter)[0];
    store.Run("INSERT OR REPLACE INTO regions VALUES('aoi', ?, ?)", quarter.id,
              town::TotalsOfJapan().BlocksIn(quarter) - 1);
  }
  call.now += kHour;
  const json report = Ask(kPlayerRoutes, "/my/speeds"), next = Ask(kPlayerRoutes, "/my/speeds");
  EXPECT_GT(Painted().size(), before);
  EXPECT_EQ(report["reservedBlockIds"].size(), Painted().size() - before);
  EXPECT_EQ(next["reservedBlockIds"].size(), 0);
  EXPECT_FALSE(report["blockBonuses"].empty()) << "one block was missing of each quarter";
  EXPECT_TRUE(next["blockBonuses"].empty());
}

// The game may be open at home while the player walks with a watch, or both devices may go along.
TEST_F(Way, OfTwoDevicesCountsOnce) {
  for (const bool isAtHome : {true, false}) {
    SCOPED_TRACE(isAtHome);
    const town::Place home = call.place;
    const int64_t before = metres();
    const json recorded = Record(20 * kMinute);
    json open = recorded;
    for (json& point : open) {
      point["foreground"] = true;
      if (isAtHome) point["lat"] = home.lat;
    }
    Tell(open);
    TellAll(recorded);
    EXPECT_NEAR(double(metres() - before), 20 * kMinute * kPace, 20);
    call.now += kDay;
  }
}

TEST_F(Way, ReachesTheBlocksNextDoorWhereTheGameIsOpenedAgain) {
  size_t before = 0;
  for (int house = 0; house < 4; ++house) {
    Tell(Walk(5 * kMinute, 0));
    call.now += 40 * kMinute;
    Report();
    EXPECT_GT(Painted().size(), before) << house;
    before = Painted().size();
    call.place.lat += 70 / 111'195.;  // metres
  }
}

// Whoever has painted a street from home loses nothing by it: the walk there brings the rest.
TEST(Walk, BringsTheSameWhereThePlayerHasPaintedBefore) {
  for (const bool isOpen : {true, false}) {
    int64_t experience = 0;
    for (const bool isPainted : {false, true}) {
      Told player;
      player.isOpen = isOpen;
      if (isPainted)
        Pass(player.call, player.town.BlocksTouched(player.call.place, 300), player.call.now, Touch::Reap);
      for (int minute = 0; minute < 5; ++minute) {
        player.Tell(player.Walk(kMinute));
        player.Report();
      }
      player.call.now += kHour;
      player.Report();
      const int64_t now = player.call.player().experience;
      if (isPainted) {
        EXPECT_GE(now, experience);
      } else {
        experience = now;
      }
    }
  }
}

// During a gap in the reported positions, the player may have taken a ride. The distance only counts if it
// suits a walk, or a run that was seen before. A single position from far away changes nothing.
TEST_F(Way, OutOfSightCountsAsFarAsSomebodyWalks) {
  const struct {
    int64_t seconds;
    double pace;
    bool isWalk;
    double before = 0;
    bool hasError = false;
  } cases[] = {{110, 3, true},      {110, 9, false},          {290, 1.8, true},        {400, 2.5, false},
               {kHour, 1.4, true},  {kHour, 3, false},        {4 * kHour, 1.4, false}, {kHour, .1, false},
               {400, 2.5, true, 3}, {400, 1.4, true, 0, true}};
  for (const auto& [seconds, pace, isWalk, before, hasError] : cases) {
    SCOPED_TRACE(fmt::format("{} m/s for {} s", pace, seconds));
    const double counted = double(metres()) + before * (kMinute - 10);
    json points = Record(kMinute, before);
    json unseen = Record(seconds - 10, pace);
    if (hasError) {
      json& error = points.emplace_back(unseen[unseen.size() / 2]);
      error["lat"] = error["lat"].get<double>() + .1;
    }
    for (const json& point : Record(kMinute, 0)) points.push_back(point);
    TellAll(points);
    EXPECT_NEAR(double(metres()) - counted, isWalk ? pace * double(seconds - 10) : 0, 20);
    call.now += kDay;
  }
}

// Whoever gets off a bus walks on.
TEST_F(Way, CountsFromTheFirstMinuteAfterARide) {
  json points = Record(10 * kMinute, 10);
  for (const json& point : Record(10 * kMinute)) points.push_back(point);
  TellAll(points);
  EXPECT_GT(double(metres()), kPace * 9 * kMinute);
}

TEST_F(Way, AcrossTheCountryInAMomentCountsForNothing) {
  json points = Record(20 * kMinute);
  for (size_t i = 0; i < points.size(); ++i) points[i]["lat"] = i % 20 < 10 ? 35.68 : 43.06;
  const auto begin = std::chrono::steady_clock::now();
  TellAll(points);
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5)) << "not all blocks in between";
  EXPECT_EQ(metres(), 0);
  EXPECT_LT(Painted().size(), 50);
}

// A figure that is steered with keys leaps to the end of each walk that another device has recorded. The game
// may be closed right after that.
TEST_F(Way, ALeapToAnotherPlaceCountsForNothing) {
  for (const double metresAway : {110, 1500, 20'000}) {
    for (const std::int64_t closed : {0, 30}) {
      SCOPED_TRACE(fmt::format("{} m, closed for {} minutes", metresAway, closed));
      Told player;
      const auto stand = [&](int positions) {
        while (positions-- > 0) {
          player.call.now -= 7;  // positions come every three seconds
          player.Tell(player.Walk(10, 0));
        }
      };
      stand(200);
      player.call.place.lat += metresAway / 111'195;
      stand(1);
      player.call.now += closed * kMinute;
      stand(200);
      player.Report();
      EXPECT_EQ(player.metres(), 0);
      EXPECT_THAT(player.With(BlockState::kVisited), testing::IsEmpty()) << "it was no ride";
    }
  }
}

TEST_F(Way, CountsForTheDayOnWhichOneWalked) {
  call.now -= 8 * kHour;  // ten minutes before midnight in Japan
  TellAll(Record(20 * kMinute));
  EXPECT_NEAR(double(metres()), 20 * kMinute * kPace, 20);
  EXPECT_NEAR(double(WalkedToday(call)), 10 * kMinute * kPace, 10);
  call.now += kDay;
  EXPECT_EQ(WalkedToday(call), 0);
}

// All that was walked is painted, however late it is reported, and only once.
TEST_F(Way, PaintsAllThatWasWalked) {
  const json walk = Record(90 * kMinute);
  int64_t boxes = 0;
  for (const json& part : Split(walk, 200)) {
    const json reply = Tell(part);
    EXPECT_EQ(reply["waiting"], 0);
    boxes += reply["boxes"].get<int64_t>();
  }
  const std::vector<std::string> reached = Painted();
  EXPECT_GT(reached.size(), 100);
  EXPECT_EQ(boxes, std::ranges::count_if(reached, [&](const std::string& id) {
              return BoxOn(tables, id, *town.FindBlock(id)) != 0;
            }));
  EXPECT_GT(boxes, 2);
  EXPECT_TRUE(ReservedBlocks(call).empty());
  for (const json& part : Split(walk, 200)) {
    const json again = Tell(part);
    EXPECT_EQ(again["metres"], 0);
    EXPECT_TRUE(again["reservedBlockIds"].empty());
    EXPECT_EQ(again["boxes"], 0);
  }
}

// The game sends a long recording in parts, and adds up what their replies tell. A part may end where a ride
// has just begun.
TEST_F(Way, TellsTheDistanceThatCounts) {
  json trip = Record(2930);
  const json bus = Record(700, 7);
  trip.insert(trip.end(), bus.begin(), bus.end());
  int64_t told = 0;
  for (const json& part : Split(trip, 300)) told += Tell(part)["metres"].get<int64_t>();
  call.now += kHour;
  Report();
  EXPECT_NEAR(double(told), double(metres()), 20);
}

// Effects that were running during a walk count for it, even if its file arrives much later.
TEST_F(Way, CountsWithWhatWasPaidForThen) {
  constexpr int kThreeTimesAsWide = 4, kAutoPaintForTwoHours = 6;
  std::vector<size_t> reached;
  for (const int efficacy : {0, kThreeTimesAsWide, kAutoPaintForTwoHours}) {
    Told player;
    player.call.now = call.now;
    if (efficacy != 0) StartEfficacy(player.call, efficacy);
    player.isOpen = false;
    const json walk = player.Walk(90 * kMinute);
    for (int day = 0; day < 40; ++day, player.call.now += kDay) player.Report();
    for (const json& part : Split(walk, 200)) player.Tell(part);
    player.Report();
    reached.push_back(player.Painted().size());
    const bool isAuto = efficacy == kAutoPaintForTwoHours;
    EXPECT_EQ(player.call.player().counters[Counter::AutoPaintTotal], isAuto ? reached.back() : 0);
  }
  EXPECT_GT(double(reached[1]), 1.5 * double(reached[0]));
  EXPECT_EQ(reached[2], reached[0]);
}

// When a receiver is switched on, it first reports its last known place. A recorded file may begin in the
// same way.
TEST_F(Way, AfterALeapCountsInFull) {
  const struct {
    const char* way;
    int old;  // number of positions from elsewhere, one per second
    double metres;
  } cases[] = {{"walk", 1, 150},
               {"walk", 60, 400},
               {"walk, 10 m off", 10, 10'000},
               {"walk, one every 10 s", 1, 400},
               {"walk, one every 30 s", 1, 800},
               {"run, 5.2 m/s", 1, 400}};
  for (const auto& c : cases) {
    SCOPED_TRACE(fmt::format("{}, {} m after {} positions", c.way, c.metres, c.old));
    ways::Way way = ways::Named(c.way);
    way.seconds = 570;
    const auto walked = [&](unsigned seed, int old) {
      const auto positions = way.Positions(seed);
      json points = json::array();
      const auto add = [&](int second, double lat, double lng) {
        points.push_back(
            {{"lat", lat}, {"lng", lng}, {"timestamp", (call.now + second) * 1000}, {"radius", 20}});
      };
      for (int second = -old; second < 0; ++second)
        add(second, positions[0].lat + c.metres / 111'195, positions[0].lng);
      for (const auto& [second, lat, lng] : positions) add(second, lat, lng);
      const int64_t before = metres();
      call.now += kHour;
      TellAll(points);
      call.now += kDay;
      return double(metres() - before);
    };
    for (unsigned seed = 0; seed < 3; ++seed) {
      const double usual = walked(seed, 0);
      EXPECT_NEAR(walked(seed, c.old), usual, usual * .03 + 10);
    }
  }
}

// The clock may be wrong because of an empty battery, or another operating system on the same machine.
TEST_F(Way, AfterAnHourOfAWrongClockCountsInFull) {
  for (const int64_t wrong : {365 * kDay, kDay, 9 * kHour, -9 * kHour, -365 * kDay}) {
    SCOPED_TRACE(wrong / kHour);
    const auto setClock = [&](int64_t time) {
      call.SavePlayer();
      call.loaded.reset();
      call.now = time;
    };
    const int64_t begin = metres();
    const json earlier = Record(20 * kMinute);
    setClock(call.now + wrong);
    TellAll(earlier);
    TellAll(Record(20 * kMinute));
    setClock(call.now - wrong);
    Report();
    EXPECT_NEAR(double(metres() - begin), 2 * 20 * kMinute * kPace, 40);
    for (int walk = 0; walk < 2; ++walk, call.now += kDay) {
      const int64_t before = metres();
      TellAll(Record(20 * kMinute));
      EXPECT_NEAR(double(metres() - before), 20 * kMinute * kPace, 20);
    }
  }
}

// The phone may lie at home, or a friend has sent a file of the same hour.
TEST_F(Way, IsNotLostToADeviceThatIsElsewhere) {
  const auto elsewhere = [](json points, double north, int64_t later, double share) {
    const double home = points[0]["lat"].get<double>() + north;
    for (json& point : points) {
      point["lat"] = home + (point["lat"].get<double>() + north - home) * share;
      point["timestamp"] = point["timestamp"].get<int64_t>() + later * 1000;
    }
    return points;
  };
  for (const int64_t later : {0, 4}) {
    for (const auto& [north, share] : {std::pair{0., 0.}, {.05, 1.}, {.05, 5.}}) {
      for (const bool isFirst : {true, false}) {
        SCOPED_TRACE(fmt::format("{} s later, {} degrees off, {} times as fast, {}", later, north, share,
                                 isFirst ? "told first" : "told last"));
        const int64_t before = metres();
        const json own = Record(20 * kMinute, 3.4), other = elsewhere(own, north, later, share);
        TellAll(isFirst ? other : own);
        TellAll(isFirst ? own : other);
        EXPECT_NEAR(double(metres() - before), 20 * kMinute * 3.4, 400);
        call.now += kDay;
      }
    }
  }
}

// While the player walks, blocks are painted immediately. A ride only passes them, even a slow one.
TEST_F(Way, DecidesWhetherAVisitPaints) {
  for (const auto& [pace, state] :
       {std::pair{kPace, BlockState::kPainted}, {5.2, BlockState::kPainted}, {7., BlockState::kVisited}}) {
    SCOPED_TRACE(pace);
    Told player;
    for (int minute = 0; minute < 10; ++minute) {
      json points;
      for (int i = 0; i < 6; ++i) {
        points.push_back(player.Walk(10, pace)[0]);
        const json reply = player.Ask(kBlockRoutes, "/my/states/visit",
                                      {{"blockIds", player.town.BlocksTouched(player.call.place, 20)}});
        constexpr int kKnown = 3;  // minutes after which a slow ride can be told from a run
        for (const json& block : reply["blocks"])
          if (minute >= kKnown) EXPECT_EQ(block["stateNumber"], state);
      }
      player.Tell(points);
      player.Report();
    }
  }
}

// The game may start in another city soon after it was closed, and then in the first one again.
TEST_F(Way, PaintsWhereTheGameStartsEvenIfNobodyMoves) {
  for (const int64_t closed : {kMinute, 12 * kMinute}) {
    SCOPED_TRACE(closed);
    Told player;
    player.Tell(player.Walk(5 * kMinute));
    player.Report();
    const town::Place first = player.call.place;
    for (const town::Place& start : {town::Place{first.lat + .5, first.lng}, {first.lat, first.lng + .007}}) {
      player.call.now += closed;
      player.call.place = start;
      const std::vector<std::string> around = player.town.BlocksTouched(start, 20);
      player.Ask(kBlockRoutes, "/my/states/visit", {{"blockIds", around}});
      for (const int64_t seconds : {10, 50}) {
        player.Tell(player.Walk(seconds, 0));
        player.Report();
      }
      EXPECT_THAT(player.Painted(), testing::IsSupersetOf(around));
    }
  }
}

// A phone in a pocket may report its position only once a minute. The player has also passed the blocks in
// between.
TEST_F(Way, PaintsWhatLiesBetweenRarePositions) {
  for (const char* name : {"walk, one every 30 s", "walk through short streets, one a minute",
                           "walk, one every 2 minutes", "walk through short streets, one every 50 m"}) {
    SCOPED_TRACE(name);
    Told player;
    const json points = PointsOf(ways::Named(name), player.call.now, true);
    for (const json& point : points) {
      for (const int64_t time = point["timestamp"].get<int64_t>() / 1000; player.call.now < time;) {
        player.call.now = std::min(time, player.call.now + kMinute);
        player.Report();
      }
      player.Tell(json::array({point}));
    }
    player.call.now += 3 * kMinute;
    player.Report();
    const std::vector<std::string> reached = player.Painted();
    const auto placeOf = [](const json& point) { return town::Place{point["lat"], point["lng"]}; };
    for (size_t i = 1; i < points.size(); ++i) {
      for (const std::string& id : town.BlocksAlong(placeOf(points[i - 1]), placeOf(points[i]), 0))
        EXPECT_TRUE(std::ranges::binary_search(reached, id))
            << "after position " << i << " of " << points.size();
    }
  }
}

// In the hand, a phone reports its position all the time; in the pocket, once a minute.
TEST_F(Way, CountsInFullWhenPositionsBecomeRare) {
  const town::Place home = call.place;
  for (int minute = 0; minute < 60; ++minute) {
    json points = Walk(kMinute, minute < 20 ? 0 : kPace);
    if (minute >= 20) {
      points = json::array({points.back()});
    } else {  // every three seconds
      points.get_ref<json::array_t&>().resize(20, points[0]);
      for (int i = 0; i < 20; ++i) points[i]["timestamp"] = (call.now - kMinute + 3 * (i + 1)) * 1000;
    }
    Tell(points);
    Report();
  }
  call.now += kHour;
  Report();
  const std::vector<std::string> reached = Painted(), passed = town.BlocksAlong(home, call.place, 0);
  EXPECT_GT(passed.size(), 20);
  for (const std::string& id : passed) EXPECT_TRUE(std::ranges::binary_search(reached, id)) << id;
}

// A watch records a train ride, and its file comes after the next ride on the same line.
TEST_F(Way, ReservesTheBlocksOfARideAlsoAfterTheNextRide) {
  const town::Place home = call.place;
  const json recorded = Record(300, 12);
  call.now += kDay;
  call.place = home;
  isOpen = true;
  TellAll(Walk(300, 12));
  EXPECT_TRUE(ReservedBlocks(call).empty());
  TellAll(recorded);
  EXPECT_GT(ReservedBlocks(call).size(), 20);
}

// If the server refused an invalid point, the game would send it again and again, and all later walks would
// have to wait.
TEST_F(Way, LeavesOutWhatCantBeAndTakesTheRest) {
  const json kMissing = json::object();
  const std::pair<const char*, json> faults[] = {{"lng", 533.7671},   {"lat", -95.6812}, {"lat", "35.6812"},
                                                 {"lng", nullptr},    {"lat", kMissing}, {"radius", "wide"},
                                                 {"foreground", 300}, {"timestamp", 0},  {"timestamp", 9e15}};
  const auto told = [](Told& player, const json& points) {
    return player.Ask(kBlockRoutes, "/my/states/bgVisit",
                      {{"visitPoints", points}})["lastProcessedTimestamp"];
  };
  for (const auto& [member, fault] : faults) {
    SCOPED_TRACE(member + fault.dump());
    Told player;
    json points = player.Walk(20 * kMinute);
    for (json* point : {&points[40], &points.back()}) {
      (*point)[member] = fault;
      if (fault == kMissing) point->erase(member);
    }
    EXPECT_EQ(told(player, points), points.back()["timestamp"]) << "else the last one would come again";
    EXPECT_EQ(told(player, json::array({points.back()})), points.back()["timestamp"]);
    player.call.now += kHour;
    player.Report();
    EXPECT_NEAR(double(player.metres()), 20 * kMinute * kPace, 30) << "but for the last ten seconds";
  }
}

// The blocks of a ride glow for a day from when the player can see it, also if a watch has recorded it.
TEST_F(Way, LetsBlocksGlowFromWhenARideIsKnown) {
  const auto visited = [&] { return LoadBlock(call, town.BlocksTouched(call.place, 20)[0]).visited; };
  const town::Place home = call.place;
  const json first = Record(300, 12);
  call.now += 20 * kHour;
  call.place = home;
  const json second = Record(300, 12);
  call.now += 3 * kDay;
  const int64_t told = call.now;
  TellAll(first);
  EXPECT_GE(visited(), told);
  call.now = told + 2 * kHour;
  TellAll(second);
  EXPECT_LT(visited(), told + 2 * kHour) << "the ride was earlier";
  call.now = told + 23 * kHour;
  call.place = home;
  TellAll(Record(300, 12));
  EXPECT_GE(visited(), told + 23 * kHour) << "another ride";
}

// An express train passes thousands of blocks, but other players also wait for the server.
TEST_F(Way, IsTakenPieceByPieceWhereItIsLong) {
  const json points = Record(1000, 70);
  const json reply = Ask(kBlockRoutes, "/my/states/bgVisit", {{"visitPoints", points}});
  EXPECT_GT(reply["lastProcessedTimestamp"], points.front()["timestamp"]);
  EXPECT_LT(reply["lastProcessedTimestamp"], points[points.size() / 2]["timestamp"]);
  EXPECT_EQ(LoadBlock(call, town.BlocksTouched(call.place, 20)[0]).number, BlockState::kBlank);
  TellAll(points);
  EXPECT_EQ(LoadBlock(call, town.BlocksTouched(call.place, 20)[0]).number, BlockState::kVisited);
}

}  // namespace
