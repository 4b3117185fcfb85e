#include <fmt/chrono.h>

#include <fstream>
#include <glm/vector_relational.hpp>
#include <set>

#include "engine/render/camera.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_states.h"
#include "field/loading/map_manager.h"
#include "field/regions/region_block_manager.h"
#include "field/regions/walk_picture.h"
#include "field/walk/kept_walk.h"
#include "framework/clock/time_manager.h"
#include "framework/location/gps_manager.h"
#include "save/progress.h"
#include "screens/home/home_screen.h"
#include "server/town/country.h"
#include "state/game/session/profile.h"
#include "tests/field/watcher.h"
#include "tests/wiring/lessons.h"
#include "tests/wiring/on_the_map.h"
#include "tiles/boundary.h"
#include "ui/dialogs/client_text.h"
#include "ui/dialogs/message_box.h"
#include "ui/dialogs/speed_alert_window.h"
#include "ui/logs/information_log_manager.h"
#include "wiring/wiring.h"

// Tests what happens to files that a player drops on the game.

namespace wiring {
namespace {

constexpr std::int64_t kHour = 3600;

constexpr engine::GeoPoint kHelsinki{60.17, 24.94};

struct WalkFilesTest : OnTheMap {
  using Events = screens::HomeView::Events;

  // One moment for all files, so that two of them can contain the same walk.
  const std::int64_t now = engine::WallClock()() / 1000;

  // Writes a walk to the east with a point per second. It began `ago` seconds ago. Times without a zone are
  // those of Japan.
  std::filesystem::path Write(const std::string& name, std::int64_t ago, int seconds, double pace = 1.4,
                              const engine::GeoPoint& start = app::kHomeTown, const char* zone = "Z") const {
    std::ofstream file(folder.path / name);
    file << "<gpx><trk><trkseg>";
    const std::int64_t begin = now - ago + (*zone == 0 ? 9 * kHour : 0);
    for (int second = 0; second < seconds; ++second) {
      file << fmt::format(R"(<trkpt lat="{:.7f}" lon="{:.7f}"><time>{:%Y-%m-%dT%H:%M:%S}{}</time></trkpt>)",
                          start.latitude, start.longitude + second * pace / 91'700,
                          fmt::gmtime(begin + second), zone);
    }
    file << "</trkseg></trk></gpx>";
    return folder.path / name;
  }
  // Returns all visible text, in windows and on the map.
  static std::string Words() {
    std::string words = WholeGame::Words();
    const auto& log = ui::InformationLogManager::instance()->object();
    for (const auto* text : log.GetAllInChildren<engine::Text>())
      if (text->object().activeInHierarchy()) words += text->text();
    std::erase(words, '\n');
    return words;
  }
  // Closes windows until a condition is true. Notices wait while a window is open.
  void ReadUntil(const std::function<bool()>& done) {
    game.RunUntil([&] {
      if (done()) return true;
      game.Press();
      return false;
    });
  }
  // Waits until the map would show a walk at once.
  void Rest() {
    const double rested = engine::GameTime() + 5;
    game.RunUntil([&] {
      PutOffLessons();
      return engine::GameTime() > rested;
    });
  }
  static bool Says(const std::string& words) { return Words().find(words) != std::string::npos; }
  double metres() const { return static_cast<double>(game.state->work.profile().totalMoveDistance); }
  int painted() {
    server::Store store(folder.path / "server.db");
    auto row = store.Query("SELECT COUNT(*) FROM blocks WHERE state = 2");
    return row.Next() ? static_cast<int>(row.Number(0)) : 0;
  }
  bool IsInView(const engine::GeoPoint& place) const {
    const glm::vec3 at = engine::Camera::Main()->WorldToViewport(game.map->tiles->PlaceOf(place));
    return at.z > 0 && glm::all(glm::lessThan(glm::abs(glm::vec2(at) - .5f), glm::vec2(.5f)));
  }
  static screens::HomeView& home() {
    return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  }
  std::size_t unseen() const { return game.map->keptWalk->unseen().size(); }
  void Drop(const std::filesystem::path& file, std::optional<engine::GeoPoint> start = {}) {
    game.services.openedFiles.Add({file, start});
  }
};

TEST_F(WalkFilesTest, CountOnceOrSayWhyNot) {
  constexpr double kFewSteps = 40;
  std::ofstream(folder.path / "a.fit") << ".FIT";
  std::ofstream(folder.path / "route.gpx") << R"(<gpx><rte><rtept lat="34.6" lon="133.7"/></rte></gpx>)";
  const auto walk = Write("walk.gpx", 5 * kHour, 1000), longer = Write("longer.gpx", 5 * kHour, 2000),
             again = Write("again.gpx", 7 * kHour, 25),
             older = Write("older.gpx", 30 * kHour, 600, 1.4, app::kHomeTown + engine::GeoPoint{.01, 0}),
             train = Write("train.gpx", 20 * kHour, 600, 25), future = Write("future.gpx", -kHour, 60),
             abroad = Write("abroad.gpx", 40 * kHour, 1200, 2.4, kHelsinki),
             fresh = Write("fresh.gpx", 10 * kHour, 1000, 1.4, app::kHomeTown + engine::GeoPoint{.03, 0}, ""),
             local = Write("local.gpx", 30 * kHour, 600, 1.4, app::kHomeTown + engine::GeoPoint{.01, 0}, "");
  const struct {
    std::filesystem::path file;
    const char* words;
    double metres;
    std::optional<engine::GeoPoint> start = {};
  } cases[] = {
      {walk, "歩いた1.", 1400},
      {walk, "反映済みの記録", 0},
      {longer, "歩いた1.", 1400},
      {again, "歩いた3", 0},
      {older, "歩いた8", 840},
      {local, "反映済みの記録", 0},
      {fresh, "歩いた1.", 1400},
      {train, "乗り物で通った", 0},
      {train, "乗り物での移動", 0},
      {folder.path / "a.fit", "「a.fit」に、歩いた記録はありません", 0},
      {folder.path / "route.gpx", "時刻がない", 0},
      {folder.path / "lost.gpx", "「lost.gpx」を開けません", 0},
      {future, "未来", 0},
      {abroad, "歩いた1.7", 1745, app::kHomeTown + engine::GeoPoint{.02, 0}},
      {abroad, "反映済みの記録", 0, app::kHomeTown + engine::GeoPoint{.04, 0}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.file.filename().string() + ": " + c.words);
    const double before = metres();
    const int blocks = painted();
    Drop(c.file, c.start);
    ASSERT_NO_THROW(ReadUntil([&] { return Says(c.words); })) << Words();
    ASSERT_NO_THROW(ReadUntil([&] { return metres() > before + c.metres - kFewSteps; })) << metres();
    EXPECT_LE(metres(), before + c.metres + kFewSteps);
    if (c.metres == 0) EXPECT_LE(painted(), blocks + 3) << "but for where the train set off";
    if (c.metres > 0) EXPECT_GT(painted(), blocks);
    // Waits until the text has disappeared, as the next case may expect the same one.
    ASSERT_NO_THROW(ReadUntil([&] { return !Says(c.words); })) << Words();
  }
}

// The map goes along a walk, also after a ride home, and even if the game is closed before that. The player
// goes on from the end of the newest one.
TEST_F(WalkFilesTest, AreSeenOnTheMap) {
  constexpr int kSeconds = 3000, kRide = 600;
  constexpr engine::GeoPoint kKyoto{35.01, 135.76}, kNagoya{35.17, 136.91}, kWay{0, kSeconds * 1.4 / 91'700},
      kHome = kKyoto + kWay + engine::GeoPoint{0, (kRide - 1) * 25 / 91'700.};
  const auto isAt = [&](const engine::GeoPoint& place) {
    const auto now = game.map->centre->playerLocation();
    return now && glm::length(engine::Way(*now, place)) < 60;
  };
  const auto day = Write("day.gpx", 5 * kHour, kSeconds, 1.4, kKyoto),
             train = Write("train.gpx", 5 * kHour - kSeconds, kRide, 25, kKyoto + kWay);
  std::ofstream(day, std::ios::app) << std::ifstream(train).rdbuf();
  Drop(day);
  ReadUntil([&] { return IsInView(kKyoto) && isAt(kHome); });
  ReadUntil([&] { return IsInView(kKyoto + kWay); });
  game.RunUntil([&] {
    PutOffLessons();
    return unseen() == 0;
  });
  Drop(Write("older.gpx", 50 * kHour, kSeconds, 1.4, kNagoya));
  game.RunUntil([&] { return unseen() > 0; });
  EXPECT_FALSE(IsInView(kNagoya));
  std::destroy_at(&game);
  std::construct_at(&game, server.address(), folder.path);
  ReadUntil([&] { return game.IsOpen("Home") && IsInView(kNagoya + kWay); });
  ReadUntil([&] { return unseen() == 0; });
  EXPECT_TRUE(isAt(app::kHomeTown)) << "a newer walk is known";
}

// The map shows the walk as soon as it has come to rest, and the words don't wait for the next report.
TEST_F(WalkFilesTest, AreToldWhenTheyAreShown) {
  constexpr engine::GeoPoint kKyoto{35.01, 135.76};
  Rest();
  Drop(Write("walk.gpx", 5 * kHour, 60, 1.4, kKyoto));
  game.RunUntil([&] { return IsInView(kKyoto); });
  const double shown = engine::GameTime();
  ReadUntil([&] { return Says("歩いた"); });
  EXPECT_LT(engine::GameTime(), shown + 3);
}

// The blocks take colour before the player's eyes, in the order of the walk, until the player walks on.
TEST_F(WalkFilesTest, AreSeenAsTheyPaint) {
  constexpr engine::GeoPoint kKyoto{35.01, 135.76};
  struct Painted {
    double time, longitude;
  };
  std::map<std::string, Painted> painted;
  game.map->city->states().onPainted.Add([&](const field::CityBlock& block) {
    painted.try_emplace(block.uniqId(), Painted{engine::GameTime(), block.location().longitude});
  });
  const auto blocks = [&](const engine::GeoPoint& start) {  // east of there, in their order
    std::vector<Painted> east;
    for (const auto& [id, block] : painted)
      if (block.longitude > start.longitude + .002) east.push_back(block);
    std::ranges::sort(east, {}, &Painted::time);
    return east;
  };
  const auto show = [&](std::int64_t ago, int seconds, const engine::GeoPoint& start) {
    Rest();
    painted.clear();
    Drop(Write("walk.gpx", ago, seconds, 1.4, start));
    ReadUntil([&] { return unseen() > 0; });
    ReadUntil([&] { return unseen() == 0 || blocks(start).size() > 5; });
  };
  show(5 * kHour, 900, app::kHomeTown);
  game.RunUntil([&] { return unseen() == 0; });
  const auto shown = blocks(app::kHomeTown);
  ASSERT_GT(shown.size(), 5);
  EXPECT_GT(shown.back().time, shown.front().time + 1);
  EXPECT_LT(shown.back().time, shown.front().time + 8);
  for (std::size_t i = 1; i < shown.size(); ++i)
    EXPECT_GT(shown[i].longitude, shown[i - 1].longitude - .002) << i;

  show(20 * kHour, 2000, kKyoto);
  const std::size_t first = blocks(kKyoto).size();
  for (const auto& regions : game.map->regions) regions->onPointerClick.Raise("", {9000, 0, -9000});
  for (int frame = 0; frame < 20; ++frame) game.engine.Step(game.kFrame);
  EXPECT_TRUE(IsInView(kKyoto)) << "a tap has moved the map";
  game.steering = {.direction = {0, 1}, .fast = true};
  const double gone = engine::GameTime();
  game.RunUntil([&] { return unseen() == 0; });
  EXPECT_LT(engine::GameTime(), gone + 2);
  EXPECT_GT(blocks(kKyoto).size(), first + 5);
}

// Whatever the player adds while a walk takes colour waits for its turn, and the map never travels over
// places that aren't loaded.
TEST_F(WalkFilesTest, AreSeenOneAfterAnother) {
  constexpr engine::GeoPoint kKyoto{35.01, 135.76}, kNagoya{35.17, 136.91}, kHalf{0, 450 * 1.4 / 91'700};
  std::set<std::string> kyoto, nagoya;
  game.map->city->states().onPainted.Add([&](const field::CityBlock& block) {
    const double longitude = block.location().longitude;
    if (longitude > kKyoto.longitude) (longitude < kNagoya.longitude ? kyoto : nagoya).insert(block.uniqId());
  });
  Rest();
  Drop(Write("walk.gpx", 5 * kHour, 900, 1.4, kKyoto));
  game.RunUntil([&] { return kyoto.size() > 3; });
  // It continues within the hour.
  Drop(Write("next.gpx", 5 * kHour - 3900, 900, 1.4, kNagoya));
  int lost = 0;  // frames
  game.RunUntil([&] {
    lost += !IsInView(kKyoto + kHalf) && !IsInView(kNagoya + kHalf);
    return IsInView(kNagoya);
  });
  EXPECT_LT(lost, 3);
  EXPECT_EQ(nagoya.size(), 0);
  game.RunUntil([&] { return unseen() == 0; });
  EXPECT_GT(nagoya.size(), 5);

  constexpr engine::GeoPoint kNorth{.03, 0};
  Drop(Write("today.gpx", kHour, 300, 1.4, kKyoto + kNorth));
  Drop(Write("lately.gpx", 60 * kHour, 300, 1.4, kNagoya + kNorth));
  bool isTodaySeen = false, isOlderSeen = false;  // in any order, if one is counted before the other is read
  ReadUntil([&] {
    isTodaySeen |= IsInView(kKyoto + kNorth);
    isOlderSeen |= IsInView(kNagoya + kNorth);
    return isTodaySeen && isOlderSeen;
  });
}

// The player can look at a walk before it is celebrated, and sees the next one although it is older.
TEST_F(WalkFilesTest, AreSeenInPeace) {
  constexpr double kLook = 6;  // seconds
  constexpr engine::GeoPoint kKyoto{35.01, 135.76}, kNagoya{35.17, 136.91};
  Rest();
  Drop(Write("newer.gpx", 5 * kHour, 3000, 1.4, kKyoto));
  game.RunUntil([&] { return IsInView(kKyoto); });
  const auto* home = ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::HomeView>();
  game.RunUntil([&] { return !home->isInputLocked(); });
  const double shown = engine::GameTime();
  game.RunUntil([] { return Says("ランク"); });
  EXPECT_GT(engine::GameTime(), shown + kLook);
  Drop(Write("older.gpx", 50 * kHour, 3000, 1.4, kNagoya));
  game.RunUntil([&] {
    PutOffLessons();
    return IsInView(kNagoya);
  });
}

// A window that is open doesn't hide the words, and the new ranks are celebrated after them, even if the game
// learns of these first.
TEST_F(WalkFilesTest, AreToldBeforeAllElse) {
  Rest();
  server.Misbehave(
      {.kind = server::Fault::LateAnswer, .path = "/my/speeds", .delay = std::chrono::seconds(2)});
  Drop(Write("walk.gpx", 5 * kHour, 3600));
  const int rank = game.state->work.playerWork()->rank();
  game.RunUntil([&] { return unseen() > 0; });
  game.state->work.GetPlayer(nullptr);
  game.RunUntil([&] { return game.state->work.playerWork()->rank() > rank; });
  for (int frame = 0; frame < 30; ++frame) game.engine.Step(game.kFrame);
  EXPECT_FALSE(Says("ランク"));
  ui::MessageBox::Show("", "");
  bool isCelebrated = false;
  game.RunUntil([&] {
    isCelebrated |= Says("ランク");
    return Says("歩いた");
  });
  const double told = engine::GameTime();
  game.RunUntil([&] {
    if (engine::GameTime() > told + 1) game.Press();
    isCelebrated |= Says("ランク");
    return !Says("歩いた");
  });
  EXPECT_FALSE(isCelebrated);
  ReadUntil([] { return Says("ランク"); });
}

// The game's clock stands still while the device sleeps, and the next answer of the server corrects it.
TEST_F(WalkFilesTest, CountInFullAsSoonAsTheDeviceWakesUp) {
  Rest();
  framework::TimeManager::instance()->SetUnixTimeMillisecond((now - 5 * kHour + 300) * 1000);
  Drop(Write("walk.gpx", 5 * kHour, 1000));
  ReadUntil([] { return Says("歩いた"); });
  EXPECT_TRUE(Says("歩いた1.")) << Words();
}

// Otherwise they would paint the first blocks of their lives where they have never been. The walk may be old.
TEST_F(WalkFilesTest, LetNewPlayersBeginWhereTheWalkHasEnded) {
  constexpr int kSeconds = 1000, kLongAgo = 300 * 24 * kHour;
  constexpr engine::GeoPoint kKyoto{35.01, 135.76}, kWay{0, kSeconds * 1.4 / 91'700};
  const auto walk = Write("walk.gpx", kLongAgo, kSeconds, 1.4, kKyoto);
  std::destroy_at(&game);
  const auto device = folder.path / "another";
  engine::OpenedFiles(engine::FindFolders("walkmap", device).state).Add({walk, {}});
  std::construct_at(&game, server.address(), device);
  game.RunUntilScreen("Home");
  game.RunUntil([&] { return game.state->work.playerWork()->rankExp() > 0; });  // waits for a painted block
  EXPECT_LT(glm::length(engine::Way(*game.map->centre->playerLocation(), kKyoto + kWay)), 10);
  const auto invitation = game.state->tables.GetMessage(19);
  EXPECT_THAT(invitation->textJa, testing::HasSubstr("GPX"));
  EXPECT_TRUE(game.save.progress.CheckMessageHistory(invitation->id)) << "asks for what has been done";
}

// The map follows the player again, as near as before, also if he has painted from afar in the meantime.
TEST_F(WalkFilesTest, GiveWayToTheNextStep) {
  struct Receiver : engine::FixSource {
    std::optional<engine::Fix> At(std::int64_t now) override {
      if (begun == 0) begun = now;
      return engine::Fix{now, app::kHomeTown + engine::GeoPoint{0, double(now - begun) * 1.4e-3 / 91'700}};
    }
    std::int64_t begun = 0;
  };
  const field::CameraZoom& zoom = game.map->rig->zoom();
  const float before = zoom.idealAmountZ();
  Drop(Write("walk.gpx", 5 * kHour, 3000, 1.4, {35.01, 135.76}));
  ReadUntil([&] { return unseen() > 0; });
  game.RunUntil([&] {
    PutOffLessons();
    return unseen() == 0;
  });
  EXPECT_LT(zoom.idealAmountZ(), before);
  for (const auto button : {&Events::onClickRemoteModeBegin, &Events::onClickNormalModeReturn}) {
    ReadUntil([&] {
      PutOffLessons();
      return !home().isInputLocked();
    });
    home().Raise(button);
  }
  engine::Services::Current().location->ExchangeSource(std::make_unique<Receiver>());
  ReadUntil([&] { return zoom.idealAmountZ() == before && game.map->rig->target().isLookAtMode(); });
}

// The blocks along a long walk stay visible from afar, also if all of them were painted before.
TEST_F(WalkFilesTest, EndInOnePicture) {
  constexpr int kSeconds = 7000;
  constexpr engine::GeoPoint kKyoto{35.01, 135.7}, kWay{0, kSeconds * 1.4 / 91'700};
  std::destroy_at(&game);
  auto renderer = std::make_unique<field::RecordingRenderer>();
  const auto& drawn = renderer->items;
  std::construct_at(&game, server.address(), folder.path, "1.1.1.374", std::move(renderer));
  RunUntilMap();
  field::CameraController& rig = *game.map->rig;
  const auto length = [&] {
    const auto item = std::ranges::find(drawn, "WalkPicture",
                                        [](const engine::DrawItem& item) { return item.material->shader; });
    return item == drawn.end() ? 0 : 2 * item->mesh->bounds.extent().x;
  };
  for (const std::int64_t ago : {50 * kHour, 5 * kHour}) {
    SCOPED_TRACE(ago);
    Rest();
    Drop(Write("walk.gpx", ago, kSeconds, 1.4, kKyoto));
    ASSERT_NO_THROW(ReadUntil([&] { return length() > 9700; }));
    ASSERT_NO_THROW(ReadUntil([&] { return unseen() == 0 && IsInView(kKyoto) && IsInView(kKyoto + kWay); }));
    ReadUntil([&] {
      PutOffLessons();
      return !home().isInputLocked() && WholeGame::InWindows<ui::Dialog>().empty();
    });
    home().Raise(&Events::onClickScreen, "PlayerStatus");  // shows a street from nearby
    RunUntilCalm("PlayerStatus");
    GoBack();
    RunUntilCalm("Home");
    EXPECT_GT(length(), 9700);
    game.steering = {.direction = {0, 1}, .fast = true};
    ASSERT_NO_THROW(ReadUntil(
        [&] { return length() == 0 && rig.target().isLookAtMode() && rig.zoom().isViewpointStopped(); }));
    game.steering = {};
    rig.zoom().SetIdealAmountZ(-12'700);
    ReadUntil([&] { return rig.zoom().isViewpointStopped(); });
    EXPECT_EQ(length(), 0) << "the player has painted more since then";
    rig.zoom().SetIdealAmountZ(-400);  // the second time, the player has the flat map
  }
}

// The player may have moved the map before painting from afar, and may go back while it still moves away.
TEST_F(WalkFilesTest, LeaveThePlayerWhereHeLooks) {
  constexpr engine::GeoPoint kKyoto{35.01, 135.7}, kNorth{.05, 0};
  field::CameraController& rig = *game.map->rig;
  const float before = rig.zoom().idealAmountZ();
  const auto wait = [&](double seconds) {
    const double until = engine::GameTime() + seconds;
    game.RunUntil([&] { return engine::GameTime() > until; });
  };
  Rest();
  Drop(Write("walk.gpx", 50 * kHour, 7000, 1.4, kKyoto));
  ReadUntil([&] { return game.map->walkPicture->shown() == 1 && unseen() == 0; });
  ReadUntil(PutOffLessons);
  rig.target().SetRootAmount(
      tiles::Convert::CalculateWorldPosition(game.map->centre->centerLocation(), app::kHomeTown), false);
  wait(1);
  home().Raise(&Events::onClickRemoteModeBegin);
  wait(3);
  EXPECT_TRUE(IsInView(app::kHomeTown));
  home().Raise(&Events::onClickNormalModeReturn);

  Rest();
  Drop(Write("next.gpx", 5 * kHour, 7000, 1.4, kKyoto + kNorth));
  ReadUntil([&] { return rig.zoom().idealAmountZ() < -3300 && unseen() == 0; });
  home().Raise(&Events::onClickCameraReset);
  wait(3);
  EXPECT_TRUE(rig.target().isLookAtMode());
  EXPECT_EQ(rig.zoom().idealAmountZ(), before) << "the player would be a dot";
}

TEST_F(WalkFilesTest, LetThePlayerZoomInOnThem) {
  constexpr engine::GeoPoint kStart{35.01, 135.76};
  field::CameraZoom& zoom = game.map->rig->zoom();
  Drop(Write("walk.gpx", 5 * kHour, 3000, 1.4, kStart));
  ReadUntil([&] { return IsInView(kStart) && zoom.isViewpointStopped(); });
  zoom.SetZoomLevelIndex(field::kFirstZoom);
  game.RunUntil([&] { return unseen() == 0 && zoom.isViewpointStopped(); });
  EXPECT_EQ(zoom.zoomLevelIndex(), field::kFirstZoom) << "the map went back to the walk";
}

// The blocks of a ride glow, also if it was long ago, and on a part of the map that was loaded before.
TEST_F(WalkFilesTest, LetTheBlocksOfARideGlow) {
  constexpr int kSeconds = 600;
  constexpr double kPace = 25;
  Drop(Write("train.gpx", 50 * kHour, kSeconds, kPace,
             app::kHomeTown + engine::GeoPoint{0, -kSeconds * kPace / 91'700}));
  ASSERT_NO_THROW(ReadUntil([] { return Says("光っているものはタップ"); })) << Words();
  const auto glowing = [&] {
    int count = 0;
    game.map->city->ForEachBlock([&](const auto& block) { count += block.visited() && !block.painted(); });
    return count;
  };
  EXPECT_NO_THROW(ReadUntil([&] { return glowing() > 3; })) << glowing();
  ReadUntil([&] { return unseen() == 0; });
  field::CameraZoom& zoom = game.map->rig->zoom();
  zoom.SetIdealAmountZ(-12'700);
  ReadUntil([&] { return zoom.isViewpointStopped(); });
  EXPECT_EQ(game.map->walkPicture->shown(), 0) << "the towns are pale";
}

TEST_F(WalkFilesTest, CountFromHereWhatWasWalkedAbroad) {
  constexpr std::int64_t kDay = 24 * kHour;
  constexpr double kMetres = 1745;
  const double before = metres();
  int questions = 0;
  const auto readUntil = [&](double expected) {
    bool isAsking = false;
    ReadUntil([&] {
      if (!std::exchange(isAsking, Says("日本の外")) && isAsking) ++questions;
      return metres() > before + expected;
    });
  };
  for (const int day : {0, 1})  // the chosen start has no effect, as it is abroad, too
    Drop(Write(fmt::format("{}.gpx", day), (day + 1) * kDay, 1200, 2.4, kHelsinki), kHelsinki);
  readUntil(2 * kMetres - 90);
  // This file overlaps with the first one but ends later, so only its second half is new.
  Drop(Write("later.gpx", kDay - 600, 1200, 2.4, kHelsinki + engine::GeoPoint{0, 600 * 2.4 / 91'700}));
  readUntil(2.5 * kMetres - 90);
  EXPECT_LT(metres(), before + 2.5 * kMetres + 90);
  EXPECT_EQ(questions, 1);
}

// In a walk abroad, the steps before the player's answer count, too. The question comes only once, and the
// place is also known on the title screen after a restart.
TEST_F(WalkFilesTest, WhoIsAbroadWalksOnInJapan) {
  const auto carry = [&](double metresEast, const engine::Walker::Steering& steering = {}) {
    engine::Services::Current().location->ExchangeSource(std::make_unique<engine::Walker>(
        kHelsinki + engine::GeoPoint{0, metresEast / engine::DegreeAt(kHelsinki.latitude).east},
        [=] { return steering; }));
  };
  const auto isAt = [&](const std::optional<engine::GeoPoint>& place, double metresEast) {
    return place && glm::distance(engine::Way(app::kHomeTown, *place), {metresEast, 0}) < 10;
  };
  const double before = metres();
  carry(0, {{1, 0}});
  ReadUntil([] { return Says("日本の外"); });
  constexpr int kSeconds = 180;
  constexpr double kWay = kSeconds * engine::Walker::kPace;
  for (int frame = 0; frame < kSeconds / game.kFrame; ++frame) game.engine.Step(game.kFrame);
  carry(kWay);
  Drop(Write("day.gpx", 30 * kHour, 620, 2.4, kHelsinki));  // a walk of 900 m
  ReadUntil([&] { return isAt(game.map->centre->playerLocation(), kWay) && !Says("日本の外"); });
  ReadUntil([&] { return metres() > before + 870 + kWay / 2; });
  std::destroy_at(&game);
  std::construct_at(&game, server.address(), folder.path);
  carry(kWay + 200);
  game.RunUntil([] { return WholeGame::IsOpen("Title") && framework::GPSManager::instance()->location(); });
  EXPECT_TRUE(isAt(framework::GPSManager::instance()->location(), kWay + 200));
  bool wasThere = false;  // until the map shows the recorded walk
  game.RunUntil([&] {
    EXPECT_EQ(WholeGame::Words().find("日本の外"), std::string::npos);
    game.Press();
    wasThere |= isAt(game.map->centre->playerLocation(), kWay + 200);
    return game.IsOpen("Home") && wasThere;
  });
}

// A location receiver that is connected again needs a moment to find its position. The player isn't told
// about that.
TEST_F(WalkFilesTest, AnOutageIsToldOnceAndUntilItIsOver) {
  struct Device : engine::FixSource {
    explicit Device(Fault now, bool isFound) : state(now), knows(isFound) {}
    std::optional<engine::Fix> At(std::int64_t now) override {
      return knows ? std::optional(engine::Fix{now, app::kHomeTown}) : std::nullopt;
    }
    Fault fault() const override { return state; }
    Fault state;
    bool knows;
  };
  using enum engine::FixSource::Fault;
  const auto change = [](engine::FixSource::Fault fault, bool knows) {
    engine::Services::Current().location->ExchangeSource(std::make_unique<Device>(fault, knows));
  };
  const auto run = [&](int seconds) {
    for (int frame = 0; frame < seconds * 30; ++frame) {
      game.engine.Step(game.kFrame);
      EXPECT_FALSE(Says("現在地を調べて"));
    }
  };
  change(NoReceiver, false);
  run(5);
  EXPECT_TRUE(Says("受信機から何も"));
  run(30);
  EXPECT_TRUE(Says("受信機から何も"));
  EXPECT_TRUE(LocationOfPlayer(*game.map).position) << "the server lists spots near the last place";
  change(None, false);
  run(1);
  change(None, true);
  run(2);
  EXPECT_TRUE(Says("現在地がわかりました"));
  EXPECT_FALSE(Says("受信機から何も"));
}

// If a file is dropped on the title screen, the player is told that it will count once the game begins.
// Behind the warning at the start, nobody would see what it brings.
TEST_F(WalkFilesTest, WaitForTheMap) {
  const auto title = [&] {
    std::destroy_at(&game);
    std::construct_at(&game, server.address(), folder.path);
    game.RunUntil([] { return WholeGame::IsOpen("Title"); });
  };
  title();
  Drop(folder.path / "lost.gpx");
  game.RunUntil([] { return Says("「lost.gpx」を開けません"); });
  game.Press();
  Drop(Write("walk.gpx", 5 * kHour, 1000));
  game.RunUntil([] { return Says("ゲームを始めると、反映されます"); });
  const double before = metres();
  title();
  RunUntilMap();
  ReadUntil([&] { return metres() > before + 1300; });
  ReadUntil([&] { return unseen() == 0; });
  // It is counted behind the warning, and told after it.
  ui::SpeedAlertWindow::Show(nullptr);
  Drop(Write("next.gpx", 3 * kHour, 2000));
  game.RunUntil([&] { return unseen() > 0; });
  const double later = engine::GameTime() + 5;
  game.RunUntil([&] { return engine::GameTime() > later; });
  EXPECT_FALSE(Says("歩いた2"));
  ReadUntil([] { return Says("歩いた2"); });
}

TEST_F(WalkFilesTest, CountAllOverJapan) {
  const tiles::Boundary& japan = game.map->tiles->japan();
  const town::Country& country = town::Japan();
  const auto look = [&](town::Vec ground) {
    const town::Place place = town::ToPlace(ground);
    EXPECT_TRUE(japan.Reaches({place.lat, place.lng})) << place.lat << ", " << place.lng;
  };
  for (int quarter = 0; quarter < country.quarters(); ++quarter) look(country.FindQuarter(quarter).middle);
  const auto ports = country.PortsIn(country.bounds());
  constexpr int kSteps = 20;
  for (const auto& [here, there] : ports)
    for (int step = 0; step <= kSteps; ++step) look(here + (there - here) * (double(step) / kSteps));
  EXPECT_GT(country.quarters(), 180'000);
  EXPECT_GT(ports.size(), 100u);

  const std::pair<const char*, engine::GeoPoint> neighbours[] = {
      {"Seoul", {37.57, 126.98}},        {"Busan", {35.05, 129.03}},    {"Ulsan", {35.36, 129.36}},
      {"Jeju", {33.5, 126.97}},          {"Ulleungdo", {37.5, 130.91}}, {"Vladivostok", {43.12, 131.89}},
      {"Terney", {45.05, 136.62}},       {"Crillon", {45.9, 142.08}},   {"Taipei", {25.03, 121.56}},
      {"Yilan", {24.76, 121.76}},        {"Shanghai", {31.2, 121.5}},   {"Pyongyang", {39.03, 125.75}},
      {"Yuzhno-Sakhalinsk", {47, 142.7}}};
  for (const auto& [name, place] : neighbours) EXPECT_FALSE(japan.Reaches(place)) << name;
}

TEST_F(WalkFilesTest, AreToldInFullAlsoIfAnAnswerWasLost) {
  server.Misbehave({server::Fault::LoseAnswer, "/my/states/bgVisit"});
  Drop(Write("walk.gpx", 5 * kHour, 1000));
  ReadUntil([] { return Says("ブロックを塗りました"); });
  EXPECT_TRUE(Says("歩いた1.")) << Words();
}

// What lies in a gap of the recording counts last. The device has no position of its own.
TEST_F(WalkFilesTest, AreToldInFullAlsoIfTheAnswerToTheReportWasLost) {
  struct NoSignal : engine::FixSource {
    std::optional<engine::Fix> At(std::int64_t) override { return std::nullopt; }
  };
  constexpr int kGap = 480, kWalk = 600;
  engine::Services::Current().location->ExchangeSource(std::make_unique<NoSignal>());
  game.map->keptWalk->Tell();
  Rest();
  const int before = painted();
  server.Misbehave({server::Fault::LoseAnswer, "/my/speeds"});
  for (const int begin : {0, kWalk + kGap}) {
    Drop(Write(fmt::format("{}.gpx", begin), 5 * kHour - begin, kWalk, 1.4,
               app::kHomeTown + engine::GeoPoint{.01, begin * 1.4 / 91'700}));
  }
  ReadUntil([] { return Says("ブロックを塗りました"); });
  EXPECT_TRUE(Says(fmt::format("、{}ブロック", painted() - before))) << painted() - before << Words();
}

// The server has counted a part of the walk, but the game doesn't know.
TEST_F(WalkFilesTest, SurviveTheEndOfTheGameWhileTheyAreSent) {
  constexpr int kFewBlocks = 5;
  const int blocks = painted();
  Drop(Write("long.gpx", 5 * kHour, 3 * kHour));
  server.Misbehave({server::Fault::LoseAnswer, "/", 1 << 30});
  ReadUntil([&] { return painted() > blocks + kFewBlocks; });
  server.Behave();
  std::destroy_at(&game);
  std::construct_at(&game, server.address(), folder.path);
  ReadUntil([&] { return game.IsOpen("Home") && Says("歩いた15."); });
  constexpr double kWay = 3 * kHour * 1.4;
  ReadUntil([&] { return metres() > kWay * .98; });
  EXPECT_LE(metres(), kWay);
}

}  // namespace
}  // namespace wiring
