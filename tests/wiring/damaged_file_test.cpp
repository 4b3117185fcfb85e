#include <fmt/format.h>
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>
#include <random>

#include "engine/files/files.h"
#include "save/account.h"
#include "server/game_server.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"
#include "tests/support/rounds.h"
#include "tests/wiring/whole_game.h"

// One byte of one file is damaged between two starts. Whichever file it is, the player can go on.

namespace wiring {
namespace {

namespace fs = std::filesystem;

struct Played {
  std::string player;
  std::int64_t experience = 0;
};

// Starts the server and the game with the same folder, as ./run does.
Played PlayIn(const fs::path& folder) {
  const server::GameServer server(
      {.data = folder / "server/world.db", .masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  WholeGame game(server.address(), folder);
  const auto player = [&] { return game.state->work.playerWork(); };
  game.RunUntil([&] {
    game.Press();
    return game.IsOpen("Home") && player() != nullptr && player()->rankExp() > 0;  // a block is painted
  });
  return {player()->uniqId, player()->rankExp()};
}

// Returns a random file. Each folder is equally likely, however many files it has.
fs::path AnyFile(const fs::path& folder, std::mt19937& random) {
  std::map<fs::path, std::vector<fs::path>> folders;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file() && entry.file_size() > 0)
      folders[entry.path().parent_path()].push_back(entry.path());
  }
  const auto& files = std::next(folders.begin(), random() % folders.size())->second;
  return files[random() % files.size()];
}

TEST(DamagedFile, KeepsThePlayer) {
  const engine::TempFolder folder;
  const Played before = PlayIn(folder / "whole");
  std::mt19937 random(std::random_device{}());
  using enum ExpectError::Need;
  const ExpectError aside("can't be read", Perhaps), world("is damaged", Perhaps), silent("sound", Perhaps),
      missing("cue sheet", Perhaps);
  PlayRounds(5, [&](int) {
    const fs::path damaged = folder / "damaged";
    fs::remove_all(damaged);
    fs::copy(folder / "whole", damaged, fs::copy_options::recursive);
    const fs::path file = AnyFile(damaged, random);
    std::string bytes = engine::ReadFile(file).value();
    const std::size_t place = random() % bytes.size();
    bytes[place] = static_cast<char>(bytes[place] ^ (1 + random() % 255));
    engine::WriteFile(file, bytes);
    SCOPED_TRACE(fmt::format("{}, byte {}: {:?}", file.lexically_relative(damaged).string(), place,
                             bytes.substr(place - std::min<std::size_t>(place, 20), 40)));
    const Played after = PlayIn(damaged);
    EXPECT_EQ(after.player, before.player);
    EXPECT_GE(after.experience, before.experience);
  });
}

// At each start, the game identifies its player by a few saved values. Any of them may be missing or wrong.
TEST(DamagedFile, LeavesEnoughOfWhoPlays) {
  const engine::TempFolder folder;
  const server::GameServer server({.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"});
  const auto start = [&](const char* screen) {
    WholeGame game(server.address(), folder.path);
    game.RunUntilScreen(screen);
    return game.save.account.playerId;
  };
  const std::string player = start("Home");
  const std::pair<const char*, std::vector<const char*>> kept[] = {
      {"settings/preferences.json", {"ACCOUNT_ID", "ACCOUNT_PROVIDER", "PLAYER_ID"}},
      {"data/protected/secrets.json", {"ACCOUNT_SECRET_KEY", "SECRET_KEY", "LOCAL_ACCOUNT_ID"}}};
  for (const auto& [file, keys] : kept) {
    for (const char* key : keys) {
      for (const bool isGone : {false, true}) {
        auto json = nlohmann::json::parse(engine::ReadFile(folder / file).value());
        std::string value = json.at(key);
        value[0] = value[0] == '7' ? '8' : '7';
        json[key] = value;
        if (isGone) json.erase(key);
        engine::WriteFile(folder / file, json.dump());
        EXPECT_EQ(start("Title"), player) << key << (isGone ? " is gone" : " is wrong");
      }
    }
  }
}

}  // namespace
}  // namespace wiring
