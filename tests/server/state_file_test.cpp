#include "server/state_file.h"

#include <gmock/gmock.h>

#include "engine/files/files.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/server/player_client.h"
#include "tests/support/log_guard.h"

namespace server {
namespace {

TEST(StateFile, ADamagedOneWaitsUntilThePlayerAgreesToGoOnWithoutIt) {
  struct Case {
    const char* what;
    void (*damage)(std::string& bytes);
    bool has_copy = true;
    bool is_at_rest = false;  // the server wasn't killed
  };
  const Case cases[] = {
      {"its head", [](std::string& bytes) { bytes[0] ^= 1; }},
      {"its head, and there is no copy", [](std::string& bytes) { bytes[0] ^= 1; }, false},
      {"its end is missing", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }},
      {"the player", [](std::string& bytes) { bytes[bytes.find("\"name\":\"Ren\"")] = ' '; }},
      {"a letter of the name", [](std::string& bytes) { bytes[bytes.find("\"Ren\"") + 1] = 'B'; }, true,
       true},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    const engine::TempFolder folder;
    const Settings settings{.data = folder / "state.db"};
    auto before = std::make_unique<GameServer>(settings);
    PlayerClient ren(before->port());
    ren.Register("AA");
    ren.CreatePlayer("Ren");
    before.reset();
    if (!c.is_at_rest) {
      framework::SqliteFile file(settings.data);
      file.Run("UPDATE things SET record = '{}' WHERE kind = 'clock'");  // nobody has played for years
      file.Run("PRAGMA journal_mode = WAL");
    }
    std::string bytes = engine::ReadFile(settings.data).value();
    c.damage(bytes);
    engine::WriteFile(settings.data, bytes);
    if (!c.has_copy) std::filesystem::remove(folder / "state.db.copy");

    const ExpectError damaged("is damaged"), aside("can't be read and starts anew");
    const GameServer server(settings);
    PlayerClient client(server.port(), ren);
    const auto question = client.Get("/my/appeals");
    EXPECT_EQ(question.code(), 2002);
    EXPECT_THAT(question.data()["message"].get<std::string>(), testing::HasSubstr(settings.data.string()));
    EXPECT_EQ(engine::ReadFile(settings.data), bytes);
    EXPECT_EQ(client.Send("DELETE", "/my/banStatus/warning", "", "").status, 200);
    PlayerClient other(server.port(), ren);  // was asked before, and hasn't logged in since
    other.session = "its next one";
    EXPECT_EQ(other.Send("DELETE", "/my/banStatus/warning", "", "").status, 200);
    EXPECT_EQ(engine::ReadFile(folder / "state.db.unreadable"), bytes);
    EXPECT_EQ(client.Get("/my/appeals").code(), c.has_copy ? 0 : 1101);
  }
}

TEST(StateFile, IsTheWorldOfThePlayersWhereverItComesFrom) {
  const engine::TempFolder folder;
  const auto file = folder / "world.db", journal = folder / "world.db-wal";
  const auto read = [](const auto& path) { return engine::ReadFile(path).value_or(""); };
  const char* kAdd = "INSERT INTO accounts VALUES('', hex(randomblob(8)), 0, '')";
  const auto accounts = [&] {
    StateFile state(file);
    auto row = state.store()->Query("SELECT count(*) FROM accounts");
    return row.Next() ? row.Number(0) : 0;
  };
  StateFile(file).store()->Run(kAdd);
  const std::string backup = read(file);
  std::string killed, left;
  {
    StateFile state(file);
    state.store()->Run(kAdd);
    killed = read(file);
    left = read(journal);
  }
  const std::string newer = read(file);
  const struct {
    const char* what;
    std::string file, journal;
    int accounts;
  } cases[] = {{"an older one", backup, "", 1},
               {"a newer one", newer, "", 2},
               {"that of a server that was killed", killed, left, 2},
               {"an older one in its place", backup, left, 1}};
  for (const auto& c : cases) {
    engine::WriteFile(file, c.file);
    if (!c.journal.empty()) engine::WriteFile(journal, c.journal);
    EXPECT_EQ(accounts(), c.accounts) << c.what;
  }
  framework::SqliteFile(file).Run(kAdd);
  EXPECT_EQ(accounts(), 2) << "changed by hand";
}

TEST(StateFile, WhereItsCopyIsDamagedTooBothAreKept) {
  const engine::TempFolder folder;
  const std::string file = "neither this", copy = "nor that can be read";
  engine::WriteFile(folder / "state.db", file);
  engine::WriteFile(folder / "state.db.copy", copy);
  const ExpectError damaged("is damaged"), aside("can't be read and starts anew");
  StateFile state(folder / "state.db");
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(state.store(), nullptr);
    state.GoOnWithoutIt();
  }
  EXPECT_NE(state.store(), nullptr);
  EXPECT_EQ(engine::ReadFile(folder / "state.db.unreadable"), file);
  EXPECT_EQ(engine::ReadFile(folder / "state.db.unreadable2"), copy);
}

}  // namespace
}  // namespace server
