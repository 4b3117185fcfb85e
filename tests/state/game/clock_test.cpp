#include <chrono>
#include <functional>

#include "tests/state/game/game_state.h"
#include "tests/support/zones.h"

namespace {

using std::chrono::sys_days;
using testing::ElementsAre;
using testing::ElementsAreArray;
using namespace std::literals;

// The beginning of 1 February 2027 in Japan.
constexpr std::int64_t kMidnight = (sys_days(2027y / 2 / 1) - 9h).time_since_epoch().count() * 3600;
constexpr int kDay = 86400;

// An evening with a wider circle, recovering walking points and a harvest. The clock passes midnight, jumps
// ahead, and falls back.
void LiveThroughAnEvening() {
  GameState state;
  GameWork& game = state.game;
  state.Load<masterdata::HarvestEarning>(
      fmt::format("id\tstartTime\tendTime\tmaxStones\n1\t0\t{0}\t50\n2\t{0}\t{1}\t80\n", kMidnight,
                  kMidnight + 9 * kDay));

  const auto harvest = [&](std::int64_t updated, int earned) {
    return [&game, updated, earned] {
      game.harvest().Reflect(records::Harvest{static_cast<std::int32_t>(kMidnight + updated), earned});
    };
  };
  const auto login = [&] {
    records::Player player = GameState::Aoi();
    player.qmp = {40, kMidnight - 600};
    player.harvest = {kMidnight - 700, 3};
    game.ReflectPlayer(player);
    game.efficacies().Reflect(FieldEfficacies::Efficacies{{1, kMidnight - 600, 1260}});  // ends at 00:11
  };
  const struct {
    std::int64_t time;  // seconds from midnight
    std::function<void()> reply;
    std::int64_t qmp, fullIn;
    bool isWide;
    std::int64_t earned, earnedMax;
    std::vector<std::string> told;
  } cases[] = {
      {-600, login, 40, 1560, true, 3, 50, {}},
      {-541, nullptr, 40, 1501, true, 3, 50, {}},
      {-540, nullptr, 50, 1500, true, 3, 50, {}},
      {-241, nullptr, 90, 1201, true, 3, 50, {}},
      {-240, nullptr, 100, 1200, true, 3, 50, {"text 7 ends in 900"}},
      {-60, harvest(-60, 20), 130, 1020, true, 20, 50, {"20 of 50 stones"}},
      {-60, harvest(-90, 9), 130, 1020, true, 20, 50, {}},  // older than the previous reply
      {-1, harvest(-1, 55), 130, 961, true, 55, 50, {"55 of 50 stones"}},
      {0, nullptr, 140, 960, true, 55, 50, {}},
      {5, harvest(5, 2), 140, 955, true, 2, 80, {"2 of 80 stones"}},
      {6, harvest(-1, 55), 140, 954, true, 2, 80, {}},                // a late reply from yesterday
      {86400, nullptr, 300, 0, false, 2, 80, {"text 7 ends in 60"}},  // notices that are due come one by one
      {86400, nullptr, 300, 0, false, 2, 80, {"text 7 ends in 0"}},
      {86400, nullptr, 300, 0, false, 2, 80, {}},
      {60, nullptr, 150, 900, true, 2, 80, {}},  // the clock was wrong
      {-90000, nullptr, 40, 90960, true, 2, 80, {}},
      {28 * kDay, harvest(28 * kDay, 1), 300, 0, false, 1, 0, {}},  // the day is also the first of a month
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.time);
    state.SetClock(kMidnight + c.time);
    if (c.reply) c.reply();
    game.efficacies().UpdateTime();
    EXPECT_EQ(game.walkingPoints().current(), c.qmp);
    EXPECT_EQ(game.walkingPoints().GetMaxRemainTime(), c.fullIn);
    EXPECT_EQ(game.efficacies().IsRunning(masterdata::EfficacyKind::CircleRangeUp), c.isWide);
    EXPECT_EQ(game.circle().radius() > game.circle().GetRadiusByUnixTime(0), c.isWide) << "by itself";
    EXPECT_EQ(game.harvest().earned(), c.earned);
    EXPECT_EQ(game.harvest().earnedMax(), c.earnedMax);
    EXPECT_THAT(state.Told(), ElementsAreArray(c.told));
  }
}
TEST(GameClock, EfficaciesPointsAndHarvest) { InEachZone(LiveThroughAnEvening); }

TEST(GameClock, RemindersOfARenewedEfficacy) {
  GameState state;
  const auto runs = [&](std::int32_t applied, std::int32_t seconds) {
    state.game.efficacies().Reflect(FieldEfficacies::Efficacies{{3, applied, seconds}});
  };
  const auto told = [&](std::int64_t time) {
    state.SetClock(time);
    state.game.efficacies().UpdateTime();
    return state.Told();
  };
  state.SetClock(10000);
  runs(10000, 1000);
  runs(10000, 3000);  // prolonged before any reminder was due
  EXPECT_THAT(told(11000), ElementsAre());
  EXPECT_THAT(told(11200), ElementsAre("text 9 ends in 1800"));
  runs(8000, 600);  // the effect had ended before the reply came
  EXPECT_THAT(told(20000), ElementsAre());
}

// The numbers of a day count from its first complete reply or from midnight, also after a restart.
void WalkOverMidnight() {
  GameState state;
  const struct {
    const char* what;
    std::int64_t time;  // seconds from midnight
    bool isStart;
    const char *distance, *area;  // totals
    std::int64_t distanceToday, areaToday;
  } cases[] = {{"the first start, without the distance", -7300, true, "", "50000", 0, 0},
               {"the first whole reply", -7200, false, "1000", "50000", 0, 0},
               {"a walk", -3600, false, "1600", "58000", 600, 8000},
               {"another start", -60, true, "1700", "58000", 700, 8000},
               {"midnight on the way", 5, false, "1900", "59000", 200, 1000},
               {"a start in the evening", 80000, true, "2000", "59000", 300, 1000},
               {"a start on the next day, the distance unreadable", 100000, true, "?", "59000", 0, 0},
               {"the first whole reply of that day", 100060, false, "2100", "59000", 0, 0},
               {"a walk on that day", 100120, false, "2200", "60000", 100, 1000}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    state.SetClock(kMidnight + c.time);
    if (c.isStart) state.game.InitializeWork();
    state.game.Update();
    records::Player player = GameState::Aoi();
    player.totalMoveDistance = c.distance;
    player.totalBlockArea = c.area;
    state.game.ReflectPlayer(player);
    state.game.Update();
    EXPECT_EQ(state.game.today().moveDistance(), c.distanceToday);
    EXPECT_EQ(state.game.today().blockArea(), c.areaToday);
  }
}
TEST(GameClock, WhatTheDayHasBrought) { InEachZone(WalkOverMidnight); }

// Points above the maximum are kept. A reply without a time keeps the previous time.
TEST(GameClock, WalkingPointsAboveTheMaximum) {
  GameState state;
  state.SetClock(10000);
  state.game.ReflectPlayer(GameState::Aoi());
  state.game.walkingPoints().Reflect(records::Qmp{900, 9000});
  EXPECT_EQ(state.game.walkingPoints().current(), 900);
  EXPECT_EQ(state.game.walkingPoints().GetMaxRemainTime(), 0);
  state.SetClock(5000);  // the clock is set back
  EXPECT_EQ(state.game.walkingPoints().GetMaxRemainTime(), 0);
  state.SetClock(10000);
  state.game.walkingPoints().Reflect(records::Qmp{290, 0});
  EXPECT_EQ(state.game.walkingPoints().current(), 300);
  EXPECT_EQ(state.game.walkingPoints().maxAt(), 9060);
}

}  // namespace
