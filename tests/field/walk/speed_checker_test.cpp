#include "field/walk/speed_checker.h"

#include "field/walk/kept_walk.h"
#include "state/game/player_work.h"
#include "state/game/session/announce_manager.h"
#include "state/game/session/walking_points.h"
#include "tests/field/city/square_town.h"
#include "tests/field/interface.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/speed_alert_window.h"

namespace field {

namespace {

struct Speed : SquareTown {
  void Serve(const std::string& url) override {
    if (!url.ends_with("/my/speeds")) return SquareTown::Serve(url);
    client.plugin.Answer(
        url, 200,
        fmt::format(
            R"({{"data":{{"reservedBlockIds":{},"blockBonuses":[{{"block":{{"id":"q"}}}}],"rankExp":"{}"}}}})",
            painted, rankExp));
  }

  const char* painted = "[]";  // painted blocks in each reply of the server
  std::int64_t rankExp = 0;
  Interface interface{client.engine, game};
};

TEST_F(Speed, IsAskedForOnceAMinute) {
  int reports = 0, shown = 0;
  map.keptWalk = client.managers.Add<KeptWalk>(map, game.work);
  SpeedChecker& checker = client.managers.Add<SpeedChecker>(map, game.work);
  game.work.onRefreshed.Add([&] { ++shown; });
  const auto pass = [&](float seconds) {
    client.engine.Step(seconds);
    for (const std::string& url : client.plugin.TakeSent()) {
      if (!url.ends_with("/my/speeds")) continue;
      client.plugin.Answer(url, 200, fmt::format(R"({{"data":{{"qmp":{0},"addedQmp":{0}}}}})", reports++));
    }
  };
  pass(100);
  EXPECT_EQ(reports, 0) << "off at first";
  checker.SetEnabled(true);
  pass(0);
  EXPECT_EQ(reports, 1) << "that time counts";
  pass(50);
  checker.SetEnabled(false);
  pass(20);
  EXPECT_EQ(reports, 1);
  checker.SetEnabled(true);
  pass(0);
  pass(0);
  EXPECT_EQ(reports, 2);
  EXPECT_EQ(shown, 1) << "the first report had no news";
  EXPECT_EQ(game.work.walkingPoints().current(), 1);

  for (int returns = 1; returns <= 12; ++returns) {
    client.engine.Pause(true);
    client.engine.Pause(false);
    const auto reminders = interface.Find<ui::SpeedAlertWindow>();
    EXPECT_EQ(reminders.size(), returns == 12 || (returns >= 5 && returns <= 7)) << returns;
    if (returns == 7) reminders.at(0)->OnClickOk();
    Frames(20);
  }
}

TEST_F(Speed, ShowsTheBlocksThatTheServerHasPaintedMeanwhile) {
  map.keptWalk = client.managers.Add<KeptWalk>(map, game.work);
  client.managers.Add<SpeedChecker>(map, game.work).SetEnabled(true);
  ApplyTile();
  Frames();
  StateResponse& state = states[Id(1, 1)];
  state.blockId = Id(1, 1);
  state.stateNumber = StateNumber::Painted;
  state.fixtureId = 1;
  for (const bool isPainted : {false, true}) {
    if (isPainted) painted = R"(["somewhere"])";
    client.engine.Step(60);
    Frames(20);
    EXPECT_EQ(Block(Id(1, 1)).painted(), isPainted);
  }
  EXPECT_EQ(game.work.announces().TakeAll<state::BlockBonusAnnounce>().size(), 1) << "they complete an area";
}

// The player has walked where blocks were painted from afar.
TEST_F(Speed, ShowsTheExperienceThatPaintedBlocksHaveBrought) {
  map.keptWalk = client.managers.Add<KeptWalk>(map, game.work);
  client.managers.Add<SpeedChecker>(map, game.work).SetEnabled(true);
  rankExp = game.work.playerWork()->rankExp() + 1234;
  for (const bool isNew : {true, false}) {
    client.engine.Step(60);
    Frames(20);
    EXPECT_EQ(game.work.playerWork()->rankExp(), rankExp);
    EXPECT_EQ(interface.Words().find("1,234") != std::string::npos, isNew);
  }
}

}  // namespace

}  // namespace field
