#include "engine/services/location.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>

#include "engine/files/files.h"
#include "engine/scene/engine.h"
#include "engine/services/sensors.h"
#include "tests/engine/services/home_town.h"
#include "tests/engine/services/temp_folder.h"

namespace engine {
namespace {

constexpr std::int64_t kStart = 1714550400000;

// Returns the distance on a sphere by the haversine formula, which is accurate to half a percent.
double Metres(const GeoPoint& a, const GeoPoint& b) {
  constexpr double kRadian = std::numbers::pi / 180;
  const double y = std::sin((b.latitude - a.latitude) * kRadian / 2);
  const double x = std::sin((b.longitude - a.longitude) * kRadian / 2);
  return 2 * 6371000 *
         std::asin(
             std::sqrt(y * y + std::cos(a.latitude * kRadian) * std::cos(b.latitude * kRadian) * x * x));
}

TEST(Walker, WalksAMinuteAtTheRightPaceAndInTheRightDirection) {
  const struct {
    Walker::Steering steering;
    double metres;
    float heading;
  } cases[] = {
      {{{0, 1}, false}, 84, 0},    {{{1, 0}, false}, 84, 90}, {{{-1, 1}, false}, 84, 315},
      {{{0, -1}, true}, 240, 180}, {{{0, 0}, true}, 0, 0},
  };
  for (const auto& c : cases) {
    Walker walker(kHomeTown, [&] { return c.steering; });
    const Fix first = *walker.At(kStart);
    Fix last = first;
    for (int frame = 1; frame <= 60 * 30; ++frame) {
      const Fix fix = *walker.At(kStart + frame * 1000 / 30);
      const double seconds = static_cast<double>(fix.time - last.time) / 1000,
                   metres = c.metres / 60 * seconds;
      ASSERT_NEAR(Metres(last.place, fix.place), metres, metres * .01) << "from frame to frame";
      last = fix;
    }
    EXPECT_NEAR(Metres(first.place, last.place), c.metres, c.metres * 0.006) << c.heading;
    EXPECT_FLOAT_EQ(last.heading, c.heading);
    EXPECT_NEAR(std::atan2(c.steering.direction.x, c.steering.direction.y),
                std::atan2((last.place.longitude - first.place.longitude) *
                               std::cos(kHomeTown.latitude * std::numbers::pi / 180),
                           last.place.latitude - first.place.latitude),
                0.01);
  }
}

TEST(Walker, DoesNotLeapWhenTheMachineSlept) {
  Walker walker(kHomeTown, [] { return Walker::Steering{{1, 0}, false}; });
  const Fix before = *walker.At(kStart);
  EXPECT_LT(Metres(before.place, walker.At(kStart + 3600'000)->place), 2);
}

TEST(Track, IsReplayedWithItsOwnTimes) {
  Track track = Track::Load(FIXTURES "/tracks/morning.gpx");
  std::vector<std::int64_t> times;
  std::vector<double> latitudes;
  for (std::int64_t now = kStart; now <= kStart + 62500; now += 100) {
    const Fix fix = *track.At(now);
    EXPECT_LE(fix.time, now);
    if (!times.empty() && times.back() == fix.time - kStart) continue;
    times.push_back(fix.time - kStart);
    latitudes.push_back(fix.place.latitude);
  }
  // Points with invalid coordinates or in the wrong order are skipped. At the end, the player stands still.
  EXPECT_EQ(times, (std::vector<std::int64_t>{0, 8000, 8800, 60000, 61000, 62000}));
  EXPECT_EQ(latitudes, (std::vector<double>{34.5960, 34.5961, 34.5962, 34.5962, 34.5962, 34.5962}));
  EXPECT_FLOAT_EQ(track.points().back().heading, 90);
}

TEST(Track, ShippedWalkEndsWhereItBegan) {
  const Track track = Track::Load("assets/tracks/morning-walk.gpx");
  EXPECT_LT(Metres(track.points().front().place, kHomeTown), 1);
  EXPECT_LT(Metres(track.points().front().place, track.points().back().place), 10);
  for (std::size_t i = 1; i < track.points().size(); ++i) {
    const Fix &a = track.points()[i - 1], &b = track.points()[i];
    EXPECT_LT(Metres(a.place, b.place) / static_cast<double>(b.time - a.time) * 1000, 2) << i;  // m/s
  }
}

TEST(Track, DrawnRouteIsWalked) {
  const Track track(R"(<rte><rtept lat="34.6" lon="133.7"/><rtept lat="34.601" lon="133.7"/></rte>)");
  ASSERT_EQ(track.points().size(), 2u);
  EXPECT_NEAR(static_cast<double>(track.points()[1].time - track.points()[0].time), 110925 / 1.4, 100);
}

// Between two times, the points are spread evenly. Before the first and after the last time, the player moves
// at walking pace.
TEST(Track, PointsWithoutATimeAreReachedBetweenTheOthers) {
  const Track track(R"(<trk><trkpt lat="34.599" lon="133.7"/>
      <trkpt lat="34.600" lon="133.7"><time>2024-05-01T09:00:00Z</time></trkpt>
      <trkpt lat="34.601" lon="133.7"/>
      <trkpt lat="34.604" lon="133.7"><time>2024-05-01T09:20:00Z</time></trkpt>
      <trkpt lat="34.605" lon="133.7"/></trk>)");
  std::vector<double> seconds;
  for (const Fix& fix : track.points())
    seconds.push_back(std::round(static_cast<double>(fix.time - track.points()[1].time) / 1000));
  EXPECT_EQ(seconds, (std::vector<double>{-79, 0, 300, 1200, 1279}));
}

TEST(Track, WhatHoldsNoTrackIsRefused) {
  for (const char* text : {"", "<html>", "<trkpt lat=\"x\" lon=\"1\">", "<trkpt lat=\"nan\" lon=\"1\"/>",
                           "<trkpt lat=\"1\" lon=", "<!-- <trkpt lat=\"1\" lon=\"1\"/>"}) {
    EXPECT_THROW(Track{std::string_view(text)}, std::runtime_error) << text;
  }
  for (const char* file : {"no/such/file.gpx", "README.md"}) {
    try {
      Track::Load(file);
      ADD_FAILURE() << file;
    } catch (const std::runtime_error& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(file));
    }
  }
}

class LocationTest : public testing::Test {
 protected:
  std::unique_ptr<Location> Make() {
    return std::make_unique<Location>(engine,
                                      std::make_unique<Walker>(kHomeTown, [this] { return steering; }),
                                      folder.path, FrameClock(engine, kStart));
  }
  void Run(int seconds) {
    for (int frame = 0; frame < seconds * 30; ++frame) engine.Step(1 / 30.f);
  }

  TempFolder folder;
  Engine engine;
  Walker::Steering steering;
};

TEST_F(LocationTest, StartsRunsAndStops) {
  const auto location = Make();
  EXPECT_EQ(location->GetStatus(), Location::Status::Stopped);
  location->Start();
  EXPECT_EQ(location->GetStatus(), Location::Status::Starting);
  EXPECT_EQ(location->GetData().time, 0);
  engine.Step(0.5f);
  EXPECT_EQ(location->GetStatus(), Location::Status::Running);
  EXPECT_EQ(location->GetData().time, 1714550400500);
  EXPECT_EQ(location->GetData().place, kHomeTown);
  location->Stop();
  EXPECT_EQ(location->GetStatus(), Location::Status::Stopped);
}

TEST_F(LocationTest, BackgroundFixesAreStoredForTheirTimeAndOutliveTheGame) {
  auto location = Make();
  location->Start();
  Run(1);
  steering = {{0, 1}};
  location->SetBackgroundMode(true, 10, 35);
  Run(60);
  location->SetBackgroundMode(false, 1, 0);
  location->InsertCurrentLocation();

  location = Make();
  const std::vector<StoredFix> all = location->GetBackgroundLocations(100);
  ASSERT_EQ(all.size(), 5u);
  for (int i = 1; i < 4; ++i) EXPECT_NEAR(double(all[i].time - all[i - 1].time), 10000, 1100);
  EXPECT_NEAR(all[0].place.longitude, 133.7716, 1e-7);
  EXPECT_NEAR(all[0].place.latitude, 34.5960, 1e-4);
  EXPECT_FALSE(all[0].inFront);
  EXPECT_TRUE(all[4].inFront);

  const auto oldest = [](Location& l) { return l.GetBackgroundLocations(1).at(0); };
  EXPECT_EQ(oldest(*location), all[0]);
  location->DeleteBackgroundLocations(all[1].time, false);
  EXPECT_EQ(oldest(*location), all[1]);
  location->DeleteBackgroundLocations(all[1].time, true);
  EXPECT_EQ(oldest(*location), all[2]);
  EXPECT_EQ(oldest(*Make()), all[2]);
}

// The last position is stored all the time, so it is known even if the game gets killed.
TEST_F(LocationTest, TheWayEndsWhereTheNextOneMayBegin) {
  EXPECT_FALSE(Location::LastPlace(folder.path));
  constexpr GeoPoint kHelsinki{60.17, 24.94};
  const Abroad::Area japan{[](const GeoPoint& p) { return p.longitude > 130; },
                           [](const GeoPoint&) { return true; }, kHomeTown};
  const auto kept = [&] { return Location::LastPlace(folder.path).value(); };
  auto location = Make();
  location->Start();
  steering = {{0, 1}, true};
  Run(2);
  EXPECT_FALSE(Location::LastPlace(folder.path)) << "perhaps it is abroad";
  location->SetArea(japan);
  for (int second = 0; second < 5; ++second) {
    Run(1);
    EXPECT_LT(Metres(kept(), location->GetData().place), 1.1 * Walker::kFastPace);
  }
  const GeoPoint end = location->GetData().place;
  location.reset();
  EXPECT_LT(Metres(kept(), end), .1);
  Make().reset();  // the game runs without any position, and must keep the stored one
  EXPECT_LT(Metres(kept(), end), .1);

  location = Make();
  location->ExchangeSource(std::make_unique<Walker>(kHelsinki, [] { return Walker::Steering{{0, 1}}; }));
  location->Start();
  Run(1);
  location->SetArea(japan);
  Run(5);
  EXPECT_EQ(location->GetData().place.longitude, kHelsinki.longitude);
  EXPECT_LT(Metres(kept(), end), .1);
  location->abroad().isWanted = true;
  Run(20);
  EXPECT_NEAR(Metres(kept(), end), 20 * Walker::kPace, 2 * Walker::kPace);
  const std::int64_t told = location->abroad().told;
  location.reset();
  EXPECT_EQ(Make()->abroad().told, told);
  WriteFile(folder / "place", "north of here");
  EXPECT_FALSE(Location::LastPlace(folder.path));
}

// Whoever walks outside and steers with keys at home finds the figure where the last walk has ended.
TEST_F(LocationTest, KeysGoOnFromTheNewestRecordedWalk) {
  const GeoPoint near = kHomeTown + GeoPoint{.0005, 0}, east = kHomeTown + GeoPoint{0, .1},
                 north = kHomeTown + GeoPoint{.1, 0};
  auto location = Make();
  location->Start();
  location->SetArea({[](const GeoPoint&) { return true; }, [](const GeoPoint&) { return true; }, kHomeTown});
  Run(1);
  constexpr std::int64_t kSomeDays = -3 * 24 * 3600 * 1000;
  const struct {
    GeoPoint end;
    std::int64_t time;  // in milliseconds, after the start of the test
    GeoPoint place;
  } walks[] = {{east, kSomeDays, kHomeTown},
               {near, 1, kHomeTown},
               {east, 5000, east},
               {north, 4000, east},
               {north, 6000, north}};
  for (const auto& [end, time, place] : walks) {
    location->GoOnFrom(end, kStart + time);
    Run(1);
    EXPECT_LT(Metres(location->GetData().place, place), 1) << time;
  }
  location->GoOnFrom(east, kStart + 7000);
  location.reset();  // before the next position
  EXPECT_LT(Metres(Location::LastPlace(folder.path).value(), east), 1);
  location = Make();
  location->Start();
  location->GoOnFrom(north, kStart + 6500);
  Run(1);
  EXPECT_GT(Metres(location->GetData().place, north), 1000) << "it still knows the later walk";
}

TEST_F(LocationTest, PhoneTurnsWithTheWalk) {
  const std::shared_ptr<Location> location = Make();
  Sensors phone(location);
  phone.tilt = 0;
  location->Start();
  steering = {{1, 0}};
  Run(2);
  EXPECT_FLOAT_EQ(phone.trueHeading(), 90);
  // The phone is held upright: gravity points to the lower edge of the screen. When it faces east, north is
  // on the left.
  EXPECT_NEAR(phone.gravity().y, -1, 1e-5);
  EXPECT_NEAR(phone.magneticVector().x, -30, 1e-3);
  EXPECT_NEAR(phone.magneticVector().z, 0, 1e-3);
}

}  // namespace
}  // namespace engine
