#include "framework/location/gps_manager.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include "engine/services/services.h"
#include "framework/connection/connection_manager.h"
#include "framework/http/curl_plugin.h"
#include "tests/engine/services/temp_folder.h"

namespace framework {
namespace {

using engine::GeoPoint;
using testing::ElementsAre;
using testing::IsEmpty;
using Status = engine::Location::Status;

constexpr std::int64_t kStart = 1714550400000;      // Unix milliseconds of the first fix, a whole minute
constexpr std::int64_t kSwitchedOn = kStart - 150;  // the service is switched on a little earlier
constexpr GeoPoint kTown{34.5960, 133.7716};

// A point of a recorded track, with the time since its start.
struct Point {
  double seconds;
  GeoPoint location;
};

std::string Gpx(const std::vector<Point>& points) {
  std::string text = "<gpx><trk><trkseg>";
  for (const auto& [seconds, location] : points) {
    text += fmt::format(R"(<trkpt lat="{:.7f}" lon="{:.7f}"><time>2024-05-01T08:00:{:06.3f}Z</time></trkpt>)",
                        location.latitude, location.longitude, seconds);
  }
  return text + "</trkseg></trk></gpx>";
}

// The GPS manager on a device that moves along a track.
struct Player {
  struct Told {
    GeoPoint location;
    int seconds;
    bool operator==(const Told&) const = default;
    friend void PrintTo(const Told& t, std::ostream* out) {
      *out << fmt::format("{:.6f},{:.6f} after {}", t.location.latitude, t.location.longitude, t.seconds);
    }
  };

  explicit Player(const std::vector<Point>& points) : Player(std::make_unique<engine::Track>(Gpx(points))) {}
  explicit Player(std::unique_ptr<engine::FixSource> fixes)
      : services{engine,
                 {.app = "walkmap",
                  .version = "1.1.1.374",
                  .dataDir = folder.path,
                  .fixes = std::move(fixes),
                  .clock = [this] { return clock() - setBack; }}} {
    Client::Use(std::make_unique<CurlPlugin>());
    objects.Add<ConnectionManager>();
    gps.takesFixes = true;
    GPSManager::AddListenerOfInitialized([this](auto&, bool success) { initialized.push_back(success); });
    GPSManager::AddListenerOfUpdateLocationInformation(
        [this](auto&, const GeoPoint& location, int seconds) { told.push_back({location, seconds}); });
  }
  void Run(double seconds) {
    for (int frame = 0; frame < seconds * 20 - .5; ++frame) engine.Step(1 / 20.f);
  }

  engine::TempFolder folder;
  engine::Engine engine;
  engine::UnixClock clock = engine::FrameClock(engine, kSwitchedOn);
  std::int64_t setBack = 0;
  engine::Services services;
  engine::Object& objects = engine::Object::Create("managers");
  GPSManager& gps = objects.Add<GPSManager>(engine::FrameClock(engine, kSwitchedOn));
  std::vector<bool> initialized;
  std::vector<Told> told;
};

TEST(GPSManager, AcceptsAndRejectsTheFixesOfATrack) {
  const GeoPoint near = kTown + GeoPoint{.0001, 0}, nearer = near + GeoPoint{.0001, 0};
  const GeoPoint far = kTown + GeoPoint{.0225, 0};  // 2,500 m to the north
  const GeoPoint abroad{37.5665, 126.978}, abroadToo{37.6, 127}, within{35.552172, 139.774492};
  using Told = std::vector<Player::Told>;
  const struct {
    const char* name;
    std::vector<Point> track;
    Told told;
  } cases[] = {
      {"the first fix is where the player starts", {{0, kTown}}, {}},
      {"a walk", {{0, kTown}, {2, near}, {5, nearer}}, {{near, 2}, {nearer, 3}}},
      {"twice in one second", {{0, kTown}, {3.1, near}, {3.9, nearer}, {4.2, near}}, {{near, 3}}},
      {"0.8 s apart in two seconds", {{0, kTown}, {3.3, near}, {4.1, nearer}}, {{near, 3}, {nearer, 1}}},
      {"a rest counts to the next step",
       {{0, kTown}, {2, near}, {6, near}, {9, nearer}},
       {{near, 2}, {nearer, 7}}},
      {"a leap",
       {{0, kTown}, {4, far}, {6, far + GeoPoint{.0001, 0}}},
       {{far, 0}, {far + GeoPoint{.0001, 0}, 2}}},
      {"out of the playing area",
       {{0, kTown}, {4, abroad}, {6, abroadToo}, {9, near}},
       {{within, 0}, {near, 0}}},
  };
  for (const auto& c : cases) {
    Player player(c.track);
    player.gps.SetPlayingArea({[](const GeoPoint& place) { return place.longitude > 130; }, within});
    player.gps.SetPermission(true);
    player.Run(12);
    EXPECT_EQ(player.told, c.told) << c.name;
    EXPECT_THAT(player.initialized, ElementsAre(true)) << c.name;
    EXPECT_EQ(player.gps.location(), c.told.empty() ? kTown : c.told.back().location) << c.name;
  }
}

// The device may know its position before the game knows its playing area.
TEST(GPSManager, NeverShowsAPlaceBeyondThePlayingArea) {
  constexpr GeoPoint kAbroad{60.17, 24.94}, kWithin{35.552172, 139.774492};
  const auto contains = [](const GeoPoint& place) { return place.longitude > 130; };
  for (const bool isLaid : {false, true}) {
    Player player({{0, kAbroad}});
    player.gps.SetPermission(true);
    player.Run(3);
    if (isLaid) player.services.location->WalkOnFrom(kTown);
    player.services.location->SetArea({contains, contains, kTown});
    player.gps.SetPlayingArea({contains, kWithin});
    EXPECT_EQ(player.gps.location(), isLaid ? kTown : kWithin);
    EXPECT_EQ(player.gps.isAbroad(), !isLaid);
  }
}

TEST(GPSManager, StandsStillBehindOtherWindowsWhereThePlayerWantsThat) {
  Player player(std::make_unique<engine::Walker>(kTown, [] { return engine::Walker::Steering{{1, 0}}; }));
  player.gps.SetPermission(true);
  player.Run(5);
  for (const bool isActive : {true, false}) {
    player.gps.SetBackgroundActive(isActive);
    player.engine.Focus(false);
    const std::size_t before = player.told.size();
    player.Run(5);
    EXPECT_EQ(player.told.size() > before, isActive);
    player.engine.Focus(true);
    player.Run(2);
    EXPECT_GT(player.told.size(), before);
  }
}

TEST(GPSManager, GoesOnWhenTheClockIsSetBack) {
  Player player(std::make_unique<engine::Walker>(kTown, [] { return engine::Walker::Steering{{1, 0}}; }));
  player.gps.SetPermission(true);
  player.Run(5);
  const std::size_t before = player.told.size();
  player.setBack = 3600'000;
  player.Run(5);
  ASSERT_GE(player.told.size(), before + 4);
  for (std::size_t i = 1; i < player.told.size(); ++i) {
    EXPECT_EQ(player.told[i].seconds, 1);
    const double east = player.told[i].location.longitude - player.told[i - 1].location.longitude;
    EXPECT_NEAR(east * 91600, engine::Walker::kPace, .2) << i;
  }
}

TEST(GPSManager, TakesNoFixWhileItMustNot) {
  const struct {
    const char* name;
    std::function<void(Player&, bool)> allow;
  } cases[] = {
      {"updates are off", [](Player& p, bool on) { p.gps.takesFixes = on; }},
      {"connections are off",
       [](Player&, bool on) {
         auto& connections = *ConnectionManager::instance();
         if (on) return connections.Open();
         connections.Close();
       }},
  };
  for (const auto& c : cases) {
    Player player({{0, kTown}, {3, kTown + GeoPoint{.0001, 0}}, {6, kTown + GeoPoint{.0002, 0}}});
    player.gps.SetPermission(true);
    player.Run(2);
    c.allow(player, false);
    player.Run(4);
    EXPECT_THAT(player.told, IsEmpty()) << c.name;
    EXPECT_EQ(player.gps.time(), kStart) << c.name;
    c.allow(player, true);
    player.Run(4);
    EXPECT_EQ(player.told.size(), 2u) << c.name;
  }
}

TEST(GPSManager, StartsOnlyWhenAllowedAndTellsLatecomersAtOnce) {
  Player player({{0, kTown}});
  player.Run(5);
  EXPECT_EQ(player.services.location->GetStatus(), Status::Stopped);
  EXPECT_EQ(player.gps.location(), std::nullopt);
  EXPECT_THAT(player.initialized, IsEmpty());

  player.gps.SetPermission(true);
  player.Run(2);
  EXPECT_THAT(player.initialized, ElementsAre(true));
  std::vector<bool> late;
  GPSManager::AddListenerOfInitialized([&](auto&, bool success) { late.push_back(success); });
  EXPECT_THAT(late, ElementsAre(true));

  player.gps.SetPermission(false);
  player.Run(1);
  EXPECT_EQ(player.services.location->GetStatus(), Status::Stopped);
  EXPECT_TRUE(player.gps.isPermissionDenied());
  player.gps.SetPermission(true);
  player.Run(2);
  EXPECT_THAT(player.initialized, ElementsAre(true, true));
}

// A receiver that has no position until a given time.
struct SlowReceiver : engine::FixSource {
  explicit SlowReceiver(std::int64_t ready) : ready(ready) {}
  std::optional<engine::Fix> At(std::int64_t now) override {
    if (now < ready) return std::nullopt;
    return engine::Fix{now, kTown};
  }
  const std::int64_t ready;
};

TEST(GPSManager, TriesAgainWhenTheServiceDoesNotStart) {
  Player player(std::make_unique<SlowReceiver>(kStart + 30000));
  player.gps.SetPermission(true);
  player.Run(19.5);
  EXPECT_THAT(player.initialized, IsEmpty());
  player.Run(2);
  EXPECT_THAT(player.initialized, ElementsAre(false));

  std::vector<bool> late;
  GPSManager::AddListenerOfInitialized([&](auto&, bool success) { late.push_back(success); });
  EXPECT_THAT(late, ElementsAre(false));
  player.Run(12);
  EXPECT_THAT(player.initialized, ElementsAre(false, true));
  EXPECT_THAT(late, ElementsAre(false, true));
}

// Some receivers repeat the same place during a rest. A stray position after that isn't the exit of a subway.
TEST(GPSManager, TakesARestForNoRide) {
  struct Resting : engine::FixSource {
    std::optional<engine::Fix> At(std::int64_t now) override {
      return engine::Fix{now / 1000 * 1000, now < kStart + 180'000 ? kTown : kTown + GeoPoint{.0045, 0}};
    }
  };
  Player player(std::make_unique<Resting>());
  player.gps.SetPermission(true);
  player.Run(185);
  ASSERT_EQ(player.told.size(), 1);
  EXPECT_GT(player.told[0].seconds, 0);
}

// The figure takes its time only if the player can have walked. The exit may be one stop away.
TEST(GPSManager, FollowsAtOnceWhoHasTravelledUnderground) {
  struct Underground : engine::FixSource {
    Underground(double metres, int silence) : exit(kTown + GeoPoint{metres / 111'000, 0}), seconds(silence) {}
    std::optional<engine::Fix> At(std::int64_t now) override {
      if (now < kStart + 5000) return engine::Fix{now, kTown};
      if (now < kStart + 5000 + seconds * 1000) return std::nullopt;
      return engine::Fix{now, exit};
    }
    const GeoPoint exit;
    const int seconds;
  };
  const struct {
    double metres;
    int silence;
    bool isWalk;
  } cases[] = {{3300, 35, false}, {1000, 400, false}, {900, 400, false}, {400, 400, true}};
  for (const auto& [metres, silence, isWalk] : cases) {
    SCOPED_TRACE(metres);
    auto way = std::make_unique<Underground>(metres, silence);
    const GeoPoint exit = way->exit;
    Player player(std::move(way));
    player.gps.SetPermission(true);
    player.Run(silence + 35);
    ASSERT_EQ(player.told.size(), 1);
    EXPECT_EQ(player.told[0].location, exit);
    EXPECT_NEAR(player.told[0].seconds, isWalk ? silence : 0, 20);
  }
}

TEST(GPSManager, KeepsFixesOfTheBackgroundAsLongAsTheyAreWanted) {
  std::vector<Point> track;
  for (int i = 0; i < 50; ++i) track.push_back({double(i), kTown + GeoPoint{i * .0001, 0}});
  const auto in = [](int seconds) { return TimeManager::UnixTimeToDate(kStart / 1000 + seconds); };
  const struct {
    const char* name;
    bool wanted, allowed;
    std::optional<DateTime> end;
    int stored;
  } cases[] = {
      {"without end", true, true, std::nullopt, 4},         {"for a while", true, true, in(25), 3},
      {"until a time gone by", true, true, in(1), 0},       {"not wanted", false, true, std::nullopt, 0},
      {"not on this screen", true, false, std::nullopt, 0},
  };
  for (const auto& c : cases) {
    Player player(track);
    player.gps.SetPermission(true);
    player.Run(2.5);
    player.gps.SetBackgroundEnabled(c.wanted, c.end);
    player.gps.SetBackgroundActive(c.allowed);
    player.engine.Focus(false);
    player.Run(35);
    player.engine.Focus(true);
    player.Run(12);
    engine::Location& service = *player.services.location;
    const auto stored = service.GetBackgroundLocations(100);
    ASSERT_EQ(std::ssize(stored), c.stored) << c.name;
    if (stored.empty()) continue;
    EXPECT_EQ(stored.front(), (engine::StoredFix{kStart + 2000, {34.5962, 133.7716}, false}));

    service.InsertCurrentLocation();
    service.DeleteBackgroundLocations(kStart + 49000, false);
    EXPECT_THAT(service.GetBackgroundLocations(100),
                ElementsAre(engine::StoredFix{kStart + 49000, {34.6009, 133.7716}, true}));
  }
}

TEST(GPSManager, TurnsTheMapWithThePhone) {
  const struct {
    GeoPoint way;
    float heading;
  } cases[] = {{{.001, 0}, 0}, {{0, .001}, 90}, {{-.001, 0}, 180}, {{0, -.001}, 270}};
  for (const auto& [way, heading] : cases) {
    Player player({{0, kTown}, {2, kTown + way}});
    std::vector<glm::quat> compass, held;
    GPSManager::AddListenerOfUpdateCompassInformation([&](auto&, const auto& q) { compass.push_back(q); });
    GPSManager::AddListenerOfUpdateGyroInformation([&](auto&, const auto& q) { held.push_back(q); });
    player.gps.SetPermission(true);
    player.Run(4);
    ASSERT_FALSE(compass.empty());
    EXPECT_LE(compass.size(), 2u) << "only when it turns";
    const float radians = glm::radians(heading);
    const glm::vec3 ahead(std::sin(radians), 0, std::cos(radians));
    EXPECT_LT(glm::distance(compass.back() * ahead, glm::vec3(0, 0, 1)), .001f) << heading;
    // The player looks through the phone: ahead if it is upright, down if it lies flat.
    auto& phone = *engine::Services::Current().sensors;
    for (const float tilt : {0.f, 60.f, 90.f}) {
      phone.tilt = tilt;
      player.Run(1);
      const float down = glm::radians(tilt);
      const glm::vec3 view = ahead * std::cos(down) - glm::vec3(0, std::sin(down), 0);
      EXPECT_LT(glm::distance(held.back() * glm::vec3(0, 0, 1), view), .001f) << heading << ", " << tilt;
    }
  }
}

}  // namespace
}  // namespace framework
