#include "field/city/background_visits.h"
#include "field/city/speed_checker.h"
#include "tests/field/city/square_town.h"

namespace field {

namespace {

using testing::ElementsAre;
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
  void SetBackgroundMode(bool, int, std::int64_t) override {}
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
  std::vector<Record> records;
};

class Background : public SquareTown {
 protected:
  Background() {
    client.services.location = phone;
    BackgroundVisits::sources = {
        .circleRangeUpEfficacyList =
            [] {
              return BackgroundVisits::Efficacies{{7, 100, 200}, {8, 300, 400}};
            },
        .circleRadius = [](std::int64_t time,
                           const auto& e) { return static_cast<float>(time % 100 + e.size()); },
        .enableBackgroundLocation = [this] { ++recordings; },
        .addBackgroundVisitedCount = [this](int count) { told.push_back(count); },
        .showMessage = [this](const auto&) { ++messages; }};
    Start();
  }
  ~Background() override {
    BackgroundVisits::sources = {};
    SpeedChecker::sources = {};
  }
  void Start() {
    visits = client.managers.Add<BackgroundVisits>();
    Frames(1);
    visits->RestoreBackgroundRequiredInfo();
  }
  void Serve(const std::string& url) override {
    if (!url.ends_with("/my/states/bgVisit")) return SquareTown::Serve(url);
    const auto body = framework::Json<network::records::Block::PutBackgroudVisitBody>::Deserialize(
        client.plugin.Waiting(url).body.value_or(""));
    portions.push_back(body->visitPoints);
    if (errorCode != 0) return client.plugin.Answer(url, errorCode);
    client.plugin.Answer(
        url, 200,
        fmt::format(R"({{"data":{{"reservedBlockIds":["a","b"],"lastProcessedTimestamp":{}}}}})",
                    portions.back().back().timestamp));
  }

  std::shared_ptr<Records> phone = std::make_shared<Records>();
  engine::Ref<BackgroundVisits> visits;
  std::vector<std::vector<Point>> portions;
  std::vector<int> told;
  int recordings = 0, messages = 0;
};

TEST_F(Background, AWalkBecomesPortionsOfPoints) {
  ApplyTile();
  Frames();
  const int before = reads;
  client.engine.Focus(false);
  EXPECT_EQ(visits->mode(), Mode::Background);
  for (const int ms : {0, 1000, 2500, 3000, 3001, 6500})
    phone->records.push_back({kNow * 1000 + ms, ms == 2500});
  phone->last = kNow * 1000 + 11000;
  client.engine.Focus(true);
  Frames(20);
  ASSERT_THAT(portions, SizeIs(1));
  std::vector<std::tuple<std::uint64_t, bool, float>> points;
  for (const Point& p : portions[0]) points.emplace_back(p.timestamp - kNow * 1000, p.foreground, p.radius);
  EXPECT_THAT(points, ElementsAre(std::tuple(0, true, 2), std::tuple(3001, false, 5),
                                  std::tuple(6500, false, 8), std::tuple(11000, true, 13)));
  EXPECT_EQ(portions[0][0].lat, 35.5);
  EXPECT_EQ(portions[0][0].lng, 139.75);
  EXPECT_EQ(visits->mode(), Mode::Idle);
  EXPECT_THAT(told, ElementsAre(2));
  EXPECT_GT(reads, before) << "the painted blocks are shown";
}

TEST_F(Background, ALongWalkIsSentToItsEnd) {
  client.engine.Focus(false);
  for (int i = 0; i < 250; ++i) phone->records.push_back({(kNow + i) * 1000, false});  // one a second
  phone->last = (kNow + 250) * 1000;
  client.engine.Focus(true);
  Frames(60);
  EXPECT_GE(portions.size(), 3u);
  EXPECT_EQ(visits->mode(), Mode::Idle);
  EXPECT_THAT(told, SizeIs(1));
}

// The app was closed on the way: the next run sends the walk, with the circle of that time.
TEST_F(Background, OutlivesTheApp) {
  client.engine.Focus(false);
  for (int i = 0; i < 5; ++i) phone->records.push_back({(kNow + 5 * i) * 1000, false});
  engine::Destroy(*visits);
  Frames(1);
  BackgroundVisits::sources.circleRangeUpEfficacyList = nullptr;
  Start();
  EXPECT_EQ(recordings, 1);
  Frames(20);
  ASSERT_THAT(portions, SizeIs(1));
  EXPECT_EQ(portions[0][0].radius, 2);
  engine::Destroy(*visits);
  Frames(1);
  Start();
  EXPECT_EQ(visits->mode(), Mode::Idle) << "only once";
}

TEST_F(Background, AFailureIsTriedAgainAtTheNextReturn) {
  errorCode = 500;
  for (int i = 0; i < 3; ++i) {
    client.engine.Focus(false);
    phone->last = (kNow + 20 * i) * 1000;
    for (int n = 0; n < 3; ++n) phone->records.push_back({phone->last - 15000 + 5000 * n, false});
    if (i == 2) errorCode = 0;
    client.engine.Focus(true);
    Frames(20);
    EXPECT_THAT(portions, SizeIs(i + 1));
    EXPECT_EQ(visits->mode(), Mode::Idle);
    EXPECT_EQ(messages, 1);
  }
  EXPECT_THAT(portions[2], SizeIs(12)) << "nothing was lost";
  EXPECT_THAT(client.dialogs, IsEmpty());
}

TEST_F(Background, SpeedIsAskedForOnceAMinute) {
  int reports = 0, reminders = 0, gained = 0;
  std::function<void()> ok;
  SpeedChecker::sources.showSpeedAlertWindow = [&](auto onOk) {
    ok = onOk;
    return ++reminders > 0;
  };
  SpeedChecker& checker = client.managers.Add<SpeedChecker>();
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
  EXPECT_EQ(game->walkingPoints, 1);

  for (int returns = 1; returns <= 12; ++returns) {
    client.engine.Pause(true);
    client.engine.Pause(false);
    EXPECT_EQ(reminders, returns < 5 ? 0 : returns < 12 ? 1 : 2);
    if (returns == 7) ok();
  }
}

}  // namespace

}  // namespace field
