#include <gmock/gmock.h>

#include <fstream>
#include <random>
#include <set>

#include "engine/scene/closing.h"
#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/kept_walk.h"
#include "field/world/map_location_observer.h"
#include "server/game_server.h"
#include "server/player.h"
#include "server/store.h"
#include "server/town/town.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/session/circle.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"
#include "tests/support/victim.h"
#include "tests/wiring/on_the_map.h"
#include "tests/wiring/whole_game.h"

// 10 km through a town, while the connection comes and goes and the game is killed on the way.

namespace wiring {
namespace {

using engine::GeoPoint;
using Ids = std::set<std::string>;

constexpr double kDistance = 10'000;  // metres

// A steady walk through one street after the other, whatever the game does.
struct SteadyWalk : engine::FixSource {
  explicit SteadyWalk(double from) : metres(from) {}
  std::optional<engine::Fix> At(std::int64_t now) override {
    constexpr double kPace = .02;  // metres a millisecond
    if (isWalking) metres += kPace * static_cast<double>(now - last);
    last = now;
    return engine::Fix{now / 1000 * 1000, PlaceAt(std::min(metres, kDistance))};
  }
  static GeoPoint PlaceAt(double metres) {
    constexpr double kStreet = 1500, kBetween = 250, kDegree = 111'000;
    const double street = std::floor(metres / (kStreet + kBetween));
    const double along = metres - street * (kStreet + kBetween);
    const double east = std::min(along, kStreet), north = street * kBetween + std::max(0., along - kStreet);
    const double fromWest = static_cast<int>(street) % 2 == 0 ? east : kStreet - east;
    return engine::kHomeTown + GeoPoint{north / kDegree, fromWest / (kDegree * .823)};
  }

  double metres;
  bool isWalking = false;
  std::int64_t last = 0;
};

// A game whose player walks on from there, with the screen in a pocket.
struct Walker {
  Walker(const std::string& server, const std::filesystem::path& folder, double metres)
      : game(server, folder) {
    auto source = std::make_unique<SteadyWalk>(metres);
    way = source.get();
    dynamic_cast<engine::SimulatedLocation&>(*game.services.location).ExchangeSource(std::move(source));
    game.RunUntilScreen("Home");
  }
  // Where the figure is, and with which circle.
  std::string Entry() const {
    const auto place = *game.map->centre->playerLocation();
    return fmt::format("{} {} {} {}\n", way->metres, place.latitude, place.longitude,
                       game.state->work.circle().radius());
  }

  WholeGame game;
  SteadyWalk* way;
};

// Runs in a process of its own. Its diary outlives it.
TEST(WalkerOfLongWalk, DISABLED_Victim) {
  Victim::DieWithParent();
  const std::filesystem::path folder = std::getenv("WALKMAP_DIRECTORY");
  Walker walker(std::getenv("WALKMAP_SERVER"), folder, std::atof(std::getenv("WALKMAP_METRES")));
  walker.way->isWalking = true;
  std::ofstream diary(folder / "diary", std::ios::app);
  for (;; std::this_thread::sleep_for(std::chrono::microseconds(500))) {
    walker.game.engine.Step(WholeGame::kFrame);
    diary << walker.Entry() << std::flush;
  }
}

class LongWalk : public testing::TestWithParam<int> {
 protected:
  LongWalk() {
    ::setenv("WALKMAP_SERVER", server.address().c_str(), 1);
    ::setenv("WALKMAP_DIRECTORY", folder.path.c_str(), 1);
  }

  int Between(int least, int most) { return std::uniform_int_distribution(least, most)(random); }
  // How far the walk has come, by the last whole line of the diary.
  double Metres() const {
    constexpr std::streamoff kTail = 200;
    std::ifstream diary(folder.path / "diary", std::ios::ate);
    if (!diary) return 0;
    diary.seekg(std::max<std::streamoff>(0, diary.tellg() - kTail));
    std::string last;
    for (std::string line; std::getline(diary, line) && !diary.eof();) last = line;
    return std::atof(last.c_str());
  }
  // The game is opened, and killed when the walk has come so far.
  void WalkTo(double end) {
    constexpr server::Fault::Kind kCuts[] = {server::Fault::Reset, server::Fault::LoseAnswer,
                                             server::Fault::Error};
    server.Behave();
    const double begin = Metres();
    ::setenv("WALKMAP_METRES", std::to_string(begin).c_str(), 1);
    Victim walker("WalkerOfLongWalk");
    bool isCut = false;
    for (double now = begin, change = begin + Between(1, 400); now < end; now = Metres()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      ASSERT_TRUE(walker.isAlive());
      if (now < change) continue;
      isCut = !isCut;
      isCut ? server.Misbehave({kCuts[Between(0, 2)], "/", 1 << 30}) : server.Behave();
      change = now + Between(50, 800);
    }
    ASSERT_TRUE(walker.Kill());
  }
  // Blocks whose middle parts the circle has touched, or nearly.
  Ids Touched(double more) const {
    town::Town town;
    Ids ids;
    std::ifstream diary(folder.path / "diary");
    for (double metres, radius; diary >> metres;) {
      town::Place place;
      diary >> place.lat >> place.lng >> radius;
      for (std::string& id : town.BlocksTouched(place, radius + more)) ids.insert(std::move(id));
    }
    return ids;
  }
  Ids Painted() {
    Ids ids;
    for (auto row = store.Query("SELECT block FROM blocks WHERE state = 2"); row.Next();)
      ids.insert(row.Text(0));
    return ids;
  }
  // What the map shows is what the server knows, and nothing is left to send.
  bool IsSettled(const field::Map& map) {
    for (const auto& file : std::filesystem::directory_iterator(engine::Services::Current().folders.state)) {
      if (file.path().extension() == ".jsonl") return false;
    }
    int painted = 0;
    bool isSame = true;
    map.city->ForEachBlock([&, ids = Painted()](const field::CityBlock& block) {
      painted += block.painted();
      isSame &= block.painted() == ids.contains(block.uniqId());
    });
    return isSame && painted > 0;
  }

  engine::TempFolder folder;
  server::GameServer server{
      {.data = folder.path / "server.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  server::Store store{folder.path / "server.db"};
  std::mt19937 random{std::random_device{}()};
};

TEST_P(LongWalk, PaintsWhatTheCircleTouchesOnce) {
  ASSERT_NO_FATAL_FAILURE(WalkTo(1));
  // Auto paint without end, for this is faster than anybody runs.
  const char* kEfficacies = R"([{"id": 5, "applied": 1700000000, "duration": 2000000000}])";
  store.Run("UPDATE players SET record = json_set(record, '$.experience', ?, '$.efficacies', json(?))",
            GetParam(), kEfficacies);
  while (!HasFailure() && Metres() < kDistance)
    WalkTo(std::min<double>(kDistance, Metres() + Between(300, 3000)));

  server.Behave();
  Walker walker(server.address(), folder.path, kDistance);
  walker.game.RunUntil([&] { return IsSettled(*walker.game.map); });
  std::ofstream(folder.path / "diary", std::ios::app) << walker.Entry();

  const Ids painted = Painted();
  EXPECT_GT(painted.size(), 100);
  EXPECT_THAT(painted, testing::IsSupersetOf(Touched(-2)));
  EXPECT_THAT(painted, testing::IsSubsetOf(Touched(2)));

  constexpr int kLevels = 4;
  auto row = store.Query("SELECT record, (SELECT SUM(painted) FROM regions) FROM players");
  ASSERT_TRUE(row.Next());
  auto player = nlohmann::json::parse(row.Text(0)).get<server::Player>();
  EXPECT_EQ(player.counters[server::kPaints], std::ssize(painted));
  EXPECT_EQ(row.Number(1), kLevels * std::ssize(painted));
}

INSTANTIATE_TEST_SUITE_P(Ranks, LongWalk, testing::Values(0, 12'700));  // by their experience

TEST_F(OnTheMap, TheGameDoesNotCloseUnaskedBeforeTheWayIsOnTheDisk) {
  const ExpectError expected("can't save");
  server.Misbehave({.kind = server::Fault::Reset, .path = "/", .times = 1 << 30, .sparesReading = true});
  const auto file = engine::Services::Current().folders.state /
                    ("walk-" + game.state->work.playerWork()->uniqId + ".jsonl");
  std::filesystem::remove(file);
  std::filesystem::create_directory(file);  // in the way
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
