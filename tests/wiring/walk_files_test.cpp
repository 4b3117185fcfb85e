#include <fmt/chrono.h>

#include <fstream>

#include "state/game/session/profile.h"
#include "tests/wiring/on_the_map.h"
#include "ui/logs/information_log_manager.h"

// What becomes of the files that a player drops on the game.

namespace wiring {
namespace {

constexpr std::int64_t kHour = 3600;

struct WalkFilesTest : OnTheMap {
  // To the east with a point a second, which began so long ago.
  std::filesystem::path Write(const std::string& name, std::int64_t ago, int seconds, double pace = 1.4,
                              const engine::GeoPoint& start = engine::kHomeTown) const {
    std::ofstream file(folder.path / name);
    file << "<gpx><trk><trkseg>";
    const std::int64_t begin = engine::WallClock()() / 1000 - ago;
    for (int second = 0; second < seconds; ++second) {
      file << fmt::format(R"(<trkpt lat="{:.7f}" lon="{:.7f}"><time>{:%Y-%m-%dT%H:%M:%S}Z</time></trkpt>)",
                          start.latitude, start.longitude + second * pace / 91'700,
                          std::chrono::sys_seconds(std::chrono::seconds(begin + second)));
    }
    file << "</trkseg></trk></gpx>";
    return folder.path / name;
  }
  // All that can be read, in windows and on the map.
  static std::string Words() {
    std::string words = WholeGame::Words();
    const auto& log = ui::InformationLogManager::instance()->object();
    for (const auto* text : log.GetAllInChildren<engine::Text>())
      if (text->object().activeInHierarchy()) words += text->text();
    std::erase(words, '\n');
    return words;
  }
  // Notices wait for those in a window.
  void ReadUntil(const std::function<bool()>& done) {
    game.RunUntil([&] {
      if (done()) return true;
      game.Press();
      return false;
    });
  }
  static bool Says(const std::string& words) { return Words().find(words) != std::string::npos; }
  double metres() const { return static_cast<double>(game.state->work.profile().totalMoveDistance); }
  int painted() {
    server::Store store(folder.path / "server.db");
    auto row = store.Query("SELECT COUNT(*) FROM blocks WHERE state = 2");
    return row.Next() ? static_cast<int>(row.Number(0)) : 0;
  }
  void Drop(const std::filesystem::path& file, std::optional<engine::GeoPoint> start = {}) {
    game.services.openedFiles.push_back({file, start});
  }
};

TEST_F(WalkFilesTest, CountOnceOrSayWhyNot) {
  constexpr double kFewSteps = 40;
  constexpr engine::GeoPoint kHelsinki{60.17, 24.94};
  std::ofstream(folder.path / "a.fit") << ".FIT";
  std::ofstream(folder.path / "route.gpx") << R"(<gpx><rte><rtept lat="34.6" lon="133.7"/></rte></gpx>)";
  const auto walk = Write("walk.gpx", 5 * kHour, 1000), longer = Write("longer.gpx", 5 * kHour, 2000),
             older = Write("older.gpx", 30 * kHour, 600, 1.4, engine::kHomeTown + engine::GeoPoint{.01, 0}),
             train = Write("train.gpx", 3 * kHour, 600, 25), future = Write("future.gpx", -kHour, 60),
             abroad = Write("abroad.gpx", 40 * kHour, 1200, 1, kHelsinki);
  const struct {
    std::filesystem::path file;
    const char* words;
    double metres;
    std::optional<engine::GeoPoint> start = {};
  } cases[] = {
      {walk, "1.4km歩いた記録", 1400},
      {walk, "もう数えた記録", 0},
      {longer, "1.4km歩いた記録", 1400},
      {older, "0.8km歩いた記録", 840},
      {train, "乗り物での移動", 0},
      {folder.path / "a.fit", "「a.fit」に、歩いた記録はありません", 0},
      {folder.path / "route.gpx", "時刻がない", 0},
      {future, "まだ来ていない", 0},
      {abroad, "日本の外", 0},
      {abroad, "0.7km歩いた記録", 725, engine::kHomeTown + engine::GeoPoint{.02, 0}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.file.filename().string() + ": " + c.words);
    const double before = metres();
    const int blocks = painted();
    Drop(c.file, c.start);
    ASSERT_NO_THROW(ReadUntil([&] { return Says(c.words); })) << Words();
    ASSERT_NO_THROW(ReadUntil([&] { return metres() > before + c.metres - kFewSteps; })) << metres();
    EXPECT_LE(metres(), before + c.metres);
    if (c.metres == 0) EXPECT_LE(painted(), blocks + 3) << "but for where the train set off";
    if (c.metres > 0) EXPECT_GT(painted(), blocks);
    // The next words are to be new ones.
    ASSERT_NO_THROW(ReadUntil([&] { return !Says(c.words); })) << Words();
  }
}

TEST_F(WalkFilesTest, SurviveTheEndOfTheGameWhileTheyAreSent) {
  Drop(Write("long.gpx", 5 * kHour, 3 * kHour));
  server.Misbehave({server::Fault::LoseAnswer, "/", 1 << 30});
  ReadUntil([] { return Says("読みこみました"); });
  server.Behave();
  Restart();
  constexpr double kWay = 3 * kHour * 1.4;
  ReadUntil([&] { return metres() > kWay * .98; });
  EXPECT_LE(metres(), kWay);
}

}  // namespace
}  // namespace wiring
