#include "engine/canvas/text.h"
#include "field/city/background_visits.h"
#include "field/city/speed_checker.h"
#include "framework/location/gps_manager.h"
#include "state/game/session/field_efficacies.h"
#include "state/game/session/walking_points.h"
#include "tests/field/city/square_town.h"
#include "tests/field/interface.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/speed_alert_window.h"

namespace field {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using Mode = BackgroundVisits::BackgroundMode;
using Point = network::records::Block::BackgroundVisitPoint;

// The phone's record of positions, and nothing else of it.
struct Records : engine::Location {
  struct Record {
    std::int64_t time;
    bool inFront;
  };
  void Create() override {}
  void Destroy() override {}
  void Start(int, float, bool) override {}
  void Stop() override {}
  Status GetStatus() override { return status; }
  engine::Fix GetData() override { return {}; }
  void SetBackgroundMode(bool on, int, std::int64_t) override { isRecording = on; }
  std::vector<engine::StoredFix> GetBackgroundLocationDatas(int count) override {
    std::vector<engine::StoredFix> fixes;
    for (const Record& r : records) {
      if (count-- <= 0) break;
      fixes.push_back({r.time, {35.5, 139.75}, r.inFront});
    }
    return fixes;
  }
  void DeleteBackgroundDatasByTime(std::int64_t time, bool including) override {
    std::erase_if(records, [&](const Record& r) { return r.time < time || (including && r.time == time); });
  }
  void InsertCurrentLocationData() override { records.push_back({last, true}); }
  float heading() const override { return 0; }

  Status status = Status::Running;
  std::int64_t last = 0;
  bool isRecording = false;  // the way while the app is away
  std::vector<Record> records;
};

class Background : public SquareTown {
 protected:
  Background() {
    client.services.location = phone;
    gps = &client.managers.Add<framework::GPSManager>();
    map.keptWalk = client.managers.Add<KeptWalk>(map, game.work);
    Start();
  }
  void Start() {
    gps->SetBackgroundEnabled(false, std::nullopt);
    visits = client.managers.Add<BackgroundVisits>(map, game.work);
    Frames(1);
    client.engine.Focus(false);
    recordsFromTheStart = phone->isRecording;
    client.engine.Focus(true);
    visits->RestoreBackgroundRequiredInfo();
  }
  // By 10, for so many seconds from kNow on.
  void WidenCircle(int seconds) { game.work.efficacies().Reflect({{{1, kNow, seconds}}}); }

  Interface interface { client.engine, game };
  std::shared_ptr<Records> phone = std::make_shared<Records>();
  framework::GPSManager* gps = nullptr;
  bool recordsFromTheStart = false;
  engine::Ref<BackgroundVisits> visits;
};

TEST_F(Background, AWalkBecomesPoints) {
  ApplyTile();
  Frames();
  const int before = reads;
  WidenCircle(5);
  client.engine.Focus(false);
  EXPECT_EQ(visits->mode(), Mode::Background);
  EXPECT_TRUE(phone->isRecording);
  for (const int ms : {0, 1000, 2500, 3000, 3001, 6500})
    phone->records.push_back({kNow * 1000 + ms, ms == 2500});
  phone->last = kNow * 1000 + 11000;
  client.engine.Focus(true);
  Frames(20);
  ASSERT_THAT(walks, SizeIs(1));
  std::vector<std::tuple<std::uint64_t, bool, float>> points;
  for (const Point& p : walks[0]) points.emplace_back(p.timestamp - kNow * 1000, p.foreground, p.radius);
  EXPECT_THAT(points, ElementsAre(std::tuple(0, true, 42), std::tuple(3001, false, 42),
                                  std::tuple(6500, false, 32), std::tuple(11000, true, 32)));
  EXPECT_EQ(walks[0][0].lat, 35.5);
  EXPECT_EQ(walks[0][0].lng, 139.75);
  EXPECT_EQ(visits->mode(), Mode::Idle);
  EXPECT_THAT(interface.Words(), HasSubstr("2ブロックを塗りました"));
  EXPECT_GT(reads, before) << "the painted blocks are shown";
}

// The app was closed on the way: the next run sends the walk, with the circle of that time.
TEST_F(Background, OutlivesTheApp) {
  EXPECT_FALSE(recordsFromTheStart);
  WidenCircle(60);
  client.engine.Focus(false);
  for (int i = 0; i < 5; ++i) phone->records.push_back({(kNow + 5 * i) * 1000, false});
  engine::Destroy(*visits);
  Frames(1);
  SetRank(kHarvests);
  Start();
  EXPECT_TRUE(recordsFromTheStart);
  Frames(20);
  ASSERT_THAT(walks, SizeIs(1));
  EXPECT_EQ(walks[0][0].radius, 42);
  engine::Destroy(*visits);
  Frames(1);
  Start();
  EXPECT_EQ(visits->mode(), Mode::Idle) << "only once";
}

TEST_F(Background, SpeedIsAskedForOnceAMinute) {
  int reports = 0, gained = 0;
  SpeedChecker& checker = client.managers.Add<SpeedChecker>(map, game.work);
  checker.onSuccess.Add([&] { ++gained; });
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
  EXPECT_EQ(gained, 1);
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

}  // namespace

}  // namespace field
