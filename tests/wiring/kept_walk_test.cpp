#include <gmock/gmock.h>

#include <fstream>
#include <random>
#include <set>
#include <sstream>

#include "engine/scene/closing.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/walk/kept_walk.h"
#include "field/world/map_location_observer.h"
#include "server/game_server.h"
#include "server/player.h"
#include "server/store.h"
#include "server/town/town.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/circle.h"
#include "state/game/session/profile.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"
#include "tests/support/victim.h"
#include "tests/wiring/on_the_map.h"
#include "tests/wiring/whole_game.h"
#include "ui/dialogs/speed_alert_window.h"

// A run of 5 km through a town. The connection comes and goes, and the game is killed on the way.

namespace wiring {
namespace {

using engine::GeoPoint;
using Ids = std::set<std::string>;

constexpr double kDistance = 5000;  // metres
constexpr float kFrame = .1f;       // seconds

// A steady run through one street after another, whatever the game does. After a restart, the time continues
// where the game ended.
struct SteadyRun : engine::FixSource {
  SteadyRun(double from, std::int64_t begin) : metres(from), time(begin) {}
  std::optional<engine::Fix> At(std::int64_t now) override {
    constexpr double kPace = .003;  // metres a millisecond
    const std::int64_t passed = last == 0 ? 0 : now - last;
    if (isRunning) metres += kPace * static_cast<double>(passed);
    time += passed;
    last = now;
    return engine::Fix{time / 1000 * 1000, PlaceAt(std::min(metres, kDistance))};
  }
  static GeoPoint PlaceAt(double metres) {
    constexpr double kStreet = 800, kBetween = 250, kDegree = 111'000;
    const double street = std::floor(metres / (kStreet + kBetween));
    const double along = metres - street * (kStreet + kBetween);
    const double east = std::min(along, kStreet), north = street * kBetween + std::max(0., along - kStreet);
    const double fromWest = static_cast<int>(street) % 2 == 0 ? east : kStreet - east;
    return app::kHomeTown + GeoPoint{north / kDegree, fromWest / (kDegree * .823)};
  }

  double metres;
  std::int64_t time;  // Unix milliseconds
  bool isRunning = false;
  std::int64_t last = 0;
};

// An entry of the diary: the player's place and the size of the circle at a given time.
struct Entry {
  std::int64_t time = 0;
  double metres = 0;
  town::Place place;
  double radius = 0;

  friend std::istream& operator>>(std::istream& in, Entry& e) {
    return in >> e.time >> e.metres >> e.place.lat >> e.place.lng >> e.radius;
  }
};

// A game whose player continues a run, with the device in a pocket.
struct Runner {
  Runner(const std::string& server, const std::filesystem::path& folder, const Entry& from)
      : game(server, folder) {
    auto source = std::make_unique<SteadyRun>(from.metres, from.time);
    way = source.get();
    game.services.location->ExchangeSource(std::move(source));
    game.RunUntilScreen("Home");
  }
  std::string Now() const {
    const auto place = *game.map->centre->playerLocation();
    return fmt::format("{} {} {} {} {}\n", way->time, way->metres, place.latitude, place.longitude,
                       game.state->work.circle().radius());
  }

  WholeGame game;
  SteadyRun* way;
};

// Returns the last complete line of a diary.
Entry LastOf(const std::filesystem::path& diary) {
  constexpr std::streamoff kTail = 200;
  std::ifstream file(diary, std::ios::ate);
  Entry entry;
  if (!file) return entry;
  file.seekg(std::max<std::streamoff>(0, file.tellg() - kTail));
  std::string last;
  for (std::string line; std::getline(file, line) && !file.eof();) last = line;
  std::istringstream(last) >> entry;
  return entry;
}

// Runs in a separate process. The diary remains when it is killed.
TEST(RunnerOfLongRun, DISABLED_Victim) {
  Victim::DieWithParent();
  const std::filesystem::path folder = std::getenv("WALKMAP_DIRECTORY");
  Runner runner(std::getenv("WALKMAP_SERVER"), folder, LastOf(folder / "diary"));
  runner.way->isRunning = true;
  std::ofstream diary(folder / "diary", std::ios::app);
  for (;; std::this_thread::sleep_for(std::chrono::microseconds(500))) {
    runner.game.engine.Step(kFrame);
    diary << runner.Now() << std::flush;
  }
}

class LongRun : public testing::Test {
 protected:
  LongRun() {
    ::setenv("WALKMAP_SERVER", server.address().c_str(), 1);
    ::setenv("WALKMAP_DIRECTORY", folder.path.c_str(), 1);
  }

  int Between(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
  double Metres() const { return LastOf(diary).metres; }
  // Opens the game, and kills it when the run has reached `end`, in metres.
  void RunTo(double end) {
    constexpr server::Fault::Kind kCuts[] = {server::Fault::Reset, server::Fault::LoseAnswer,
                                             server::Fault::Error};
    server.Behave();
    Victim runner("RunnerOfLongRun");
    bool isCut = false;
    double change = Metres() + Between(1, 400);
    for (double now = Metres(); now < end; now = Metres()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      ASSERT_TRUE(runner.isAlive());
      if (now < change) continue;
      isCut = !isCut;
      isCut ? server.Misbehave({kCuts[Between(0, 2)], "/", 1 << 30}) : server.Behave();
      change = now + Between(50, 800);
    }
    ASSERT_TRUE(runner.Kill());
  }
  // Returns the blocks that the player's circle has touched, with `more` metres added to its radius.
  Ids Touched(double more) const {
    town::Town town;
    Ids ids;
    std::ifstream file(diary);
    for (Entry entry; file >> entry;)
      for (std::string& id : town.BlocksTouched(entry.place, entry.radius + more)) ids.insert(std::move(id));
    return ids;
  }
  Ids Painted() {
    Ids ids;
    for (auto row = store.Query("SELECT block FROM blocks WHERE state = 2"); row.Next();)
      ids.insert(row.Text(0));
    return ids;
  }
  // Whether the map shows the same blocks as painted as the server.
  bool IsSettled(const field::Map& map) {
    int painted = 0;
    bool isSame = true;
    map.city->ForEachBlock([&, ids = Painted()](const field::CityBlock& block) {
      painted += block.painted();
      isSame &= block.painted() == ids.contains(block.uniqId());
    });
    return isSame && painted > 0;
  }

  engine::TempFolder folder;
  const std::filesystem::path diary = folder.path / "diary";
  const std::int64_t begin = engine::WallClock()();
  // The server uses the clock of the run, which is faster than real time.
  server::GameServer server{{.data = folder.path / "server.db",
                             .masterdata = MASTERDATA_FOLDER,
                             .sounds = "assets/sound/packs",
                             .clock = [this] {
                               const auto now = std::max(begin, LastOf(diary).time);
                               return std::chrono::system_clock::time_point(std::chrono::milliseconds(now));
                             }}};
  server::Store store{folder.path / "server.db"};
  std::mt19937 random{std::random_device{}()};
};

TEST_F(LongRun, BringsItsMetresAndPaintsWhatTheCircleTouches) {
  constexpr double kLastSteps = 50, kTremble = 8;  // in metres: steps not counted yet, error of positions
  std::ofstream(diary) << begin << " 0 " << app::kHomeTown.latitude << ' ' << app::kHomeTown.longitude
                       << " 0\n";
  while (!HasFailure() && Metres() < kDistance)
    RunTo(std::min<double>(kDistance, Metres() + Between(300, 2000)));

  server.Behave();
  Runner runner(server.address(), folder.path, LastOf(diary));
  std::ofstream file(diary, std::ios::app);
  const auto metres = [&] { return double(runner.game.state->work.profile().totalMoveDistance); };
  const Ids touched = Touched(-kTremble);
  runner.game.RunUntil([&] {
    file << runner.Now() << std::flush;
    runner.game.Press();
    return metres() > kDistance * .97 - kLastSteps && std::ranges::includes(Painted(), touched) &&
           IsSettled(*runner.game.map);
  });
  EXPECT_LT(metres(), kDistance * 1.03);

  EXPECT_GT(touched.size(), 50);
  EXPECT_THAT(Painted(), testing::IsSubsetOf(Touched(kTremble)));

  constexpr int kLevels = 4;  // regions in which each block counts, from the quarter to the country
  // A single query reads all numbers, as blocks at the edge of the circle may still be painted at any moment.
  auto row = store.Query(
      "SELECT record, (SELECT SUM(painted) FROM regions), (SELECT COUNT(*) FROM blocks WHERE state = 2) "
      "FROM players");
  ASSERT_TRUE(row.Next());
  auto player = nlohmann::json::parse(row.Text(0)).get<server::Player>();
  EXPECT_EQ(player.counters[server::Counter::BlockPaintCount], row.Number(2));
  EXPECT_EQ(row.Number(1), kLevels * row.Number(2));
}

// Whoever sets off before having read the warning at the start loses nothing, and sees all blocks take
// colour. On the first start of a day, the map waits for the player. Later, it opens behind the warning.
TEST_F(OnTheMap, TheWayBehindTheWarningCountsOnceThatIsRead) {
  constexpr int kSeconds = 300, kRest = 10, kReach = 60;  // kReach: metres, more than the circle's radius
  const auto painted = [&] {
    server::Store store(folder.path / "server.db");
    Ids ids;
    auto row = store.Query("SELECT block FROM blocks WHERE state = 2");
    while (row.Next()) ids.insert(row.Text(0));
    return ids;
  };
  const auto metres = [&] {
    server::Store store(folder.path / "server.db");
    auto row = store.Query("SELECT SUM(metres) FROM days");
    return row.Next() ? row.Number(0) : 0;
  };
  town::Town town;
  GeoPoint last = app::kHomeTown;
  game.RunUntil([&] { return !painted().empty(); });  // or else the next run tells of them behind the warning
  ahead = std::chrono::hours(24);
  for (const double from : {1400, 3500}) {  // around a corner
    SCOPED_TRACE(from);
    std::destroy_at(&game);
    std::construct_at(&game, server.address(), folder.path);
    auto source = std::make_unique<SteadyRun>(from, engine::WallClock()() + std::int64_t(1000 * from));
    SteadyRun& run = *source;
    engine::Services::Current().location->ExchangeSource(std::move(source));
    game.RunUntil([&] {
      if (!ui::SpeedAlertWindow::IsOpen()) game.Press();
      return ui::SpeedAlertWindow::IsOpen();
    });
    const Ids before = painted();
    const auto metresBefore = metres();
    for (int frame = 0; frame < kSeconds / kFrame; ++frame) {
      run.isRunning = frame * kFrame < kSeconds - kRest;
      game.engine.Step(kFrame);
      if (frame % 10 == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_TRUE(ui::SpeedAlertWindow::IsOpen());
    EXPECT_EQ(painted(), before);
    game.RunUntilMap();
    const engine::GeoPoint figure = *game.map->centre->playerLocation();
    EXPECT_LT(glm::length(engine::Way(figure, SteadyRun::PlaceAt(run.metres))), 50) << "was left behind";
    EXPECT_NO_THROW(game.RunUntil([&] { return metres() > metresBefore + 2.5 * kSeconds; })) << metres();
    Ids passed = before;
    for (double gone = from; gone < run.metres; gone += 10) {
      const GeoPoint place = SteadyRun::PlaceAt(gone);
      const auto along =
          town.BlocksAlong({last.latitude, last.longitude}, {place.latitude, place.longitude}, kReach);
      passed.insert(along.begin(), along.end());
      last = place;
    }
    EXPECT_GT(painted().size(), before.size() + 5);
    EXPECT_THAT(painted(), testing::IsSubsetOf(passed));
  }
}

TEST_F(OnTheMap, TheGameDoesNotCloseUnaskedBeforeTheWayIsOnTheDisk) {
  const ExpectError expected("can't save");
  server.Misbehave({.kind = server::Fault::Reset, .path = "/", .times = 1 << 30, .sparesReading = true});
  const auto file = engine::Services::Current().folders.state /
                    ("walk-" + game.state->work.playerWork()->uniqId + ".jsonl");
  std::filesystem::remove(file);
  std::filesystem::create_directory(file);  // a folder in place of the file makes saving fail
  game.steering = {.direction = {0, 1}};
  game.RunUntil([&] { return !game.map->keptWalk->isWritten(); });
  game.steering = {};
  engine::Closing::Begin();
  game.RunUntil([&] { return game.Words().find("まだ保存されていません") != std::string::npos; });
  EXPECT_FALSE(game.engine.quitRequested());
  std::filesystem::remove(file);
  game.RunUntil([&] { return game.map->keptWalk->isWritten(); });
  EXPECT_TRUE(std::filesystem::is_regular_file(file));
  engine::Closing::Begin();
  EXPECT_TRUE(game.engine.quitRequested());
}

}  // namespace
}  // namespace wiring
