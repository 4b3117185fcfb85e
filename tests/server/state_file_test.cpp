#include "server/state_file.h"

#include <fcntl.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <thread>

#include "engine/files/files.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/server/player_client.h"
#include "tests/support/full_disk.h"
#include "tests/support/log_guard.h"
#include "tests/support/patience.h"

namespace server {
namespace {

using namespace std::chrono_literals;

TEST(StateFile, ADamagedOneWaitsUntilThePlayerAgreesToGoOnWithoutIt) {
  struct Case {
    const char* what;
    void (*damage)(std::string& bytes);
    bool hasCopy = true;
  };
  const Case cases[] = {
      {"its head", [](std::string& bytes) { bytes[0] ^= 1; }},
      {"its head, and there is no copy", [](std::string& bytes) { bytes[0] ^= 1; }, false},
      {"its end is missing", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }},
      {"a letter of a name", [](std::string& bytes) { bytes[bytes.find("Ren")] = 'B'; }},
      {"the player", [](std::string& bytes) { bytes[bytes.find("\"name\":\"Ren\"")] = ' '; }},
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
    std::string bytes = engine::ReadFile(settings.data).value();
    const auto written = std::filesystem::last_write_time(settings.data);
    c.damage(bytes);
    engine::WriteFile(settings.data, bytes);
    std::filesystem::last_write_time(settings.data, written);  // a failing disk doesn't change it, either
    if (!c.hasCopy) std::filesystem::remove(folder / "state.db.copy");

    const ExpectError damaged("is damaged"), aside("can't be read and starts anew");
    const GameServer server(settings);
    PlayerClient client(server.port(), ren);
    const auto question = client.Get("/my/appeals");
    EXPECT_EQ(question.code(), 2002);
    EXPECT_THAT(question.data()["message"].get<std::string>(), testing::HasSubstr(settings.data.string()));
    EXPECT_EQ(engine::ReadFile(settings.data), bytes);
    EXPECT_EQ(client.Send("DELETE", "/my/banStatus/warning", "", "").status, 200);
    // A second client was asked the same question. Its answer must not reset the file again.
    PlayerClient other(server.port(), ren);
    other.session = "its next one";
    EXPECT_EQ(other.Send("DELETE", "/my/banStatus/warning", "", "").status, 200);
    EXPECT_EQ(engine::ReadFile(folder / "state.db.unreadable"), bytes);
    EXPECT_EQ(client.Get("/my/appeals").code(), c.hasCopy ? 0 : 1001);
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
               {"that of a server that was killed", killed, left, 2}};
  for (const auto& c : cases) {
    engine::WriteFile(file, c.file);
    if (!c.journal.empty()) engine::WriteFile(journal, c.journal);
    EXPECT_EQ(accounts(), c.accounts) << c.what;
  }
  framework::SqliteFile(file).Run(kAdd);
  EXPECT_EQ(accounts(), 3) << "changed by hand";
  framework::SqliteFile(file).Run(kAdd);
  std::filesystem::last_write_time(folder / "world.db.copy", std::filesystem::last_write_time(file));
  EXPECT_EQ(accounts(), 4) << "played in by an earlier version, which keeps no checksum";
  StateFile(file).store()->Run("DELETE FROM accounts");
  std::filesystem::copy_file(folder / "world.db.copy", file,
                             std::filesystem::copy_options::overwrite_existing);
  std::filesystem::last_write_time(file, std::filesystem::last_write_time(folder / "world.db.copy"));
  EXPECT_EQ(accounts(), 0) << "the copy, put back by hand";
}

// The game waits for the start of the server, and a copy with the photos of some years takes seconds.
TEST(StateFile, IsCopiedAtTheStartOnlyIfItHasChanged) {
  const engine::TempFolder folder;
  const auto file = folder / "world.db", copy = folder / "world.db.copy", last = folder / "last";
  const char* kAdd = "INSERT INTO accounts VALUES('', hex(randomblob(8)), 0, '')";
  StateFile(file).store()->Run(kAdd);
  for (const bool isChanged : {false, true}) {
    if (isChanged) framework::SqliteFile(file).Run(kAdd);
    std::filesystem::remove(last);
    std::filesystem::create_hard_link(copy, last);
    const StateFile state(file);
    EXPECT_EQ(std::filesystem::equivalent(copy, last), !isChanged);
  }
}

// The game may stay open for weeks. If the disk damages the file in that time, the player is asked at once.
TEST(StateFile, IsCopiedEachDayWhileItIsOpen) {
  const engine::TempFolder folder;
  const auto file = folder / "world.db", copy = folder / "world.db.copy";
  std::atomic<std::chrono::hours> ahead{};
  const GameServer server(
      {.data = file, .clock = [&] { return std::chrono::system_clock::now() + ahead.load(); }});
  PlayerClient ren(server.port());
  ren.Register("AA");
  ren.CreatePlayer("Ren");
  const auto isCopied = [&] {
    framework::SqliteFile copied(copy);
    return copied.Query("SELECT 1 FROM players").Next();
  };
  const auto waitFor = [](const std::function<bool()>& done) {
    for (Patience patience; !done() && !patience.isOver();) std::this_thread::sleep_for(5ms);
    return done();
  };
  EXPECT_EQ(ren.Get("/my/appeals").code(), 0);
  EXPECT_FALSE(isCopied());
  ahead = 25h;
  EXPECT_EQ(ren.Get("/my/appeals").code(), 0);
  EXPECT_TRUE(waitFor(isCopied));

  framework::SqliteFile(file).Run("UPDATE players SET record = CAST(x'22B922' AS TEXT)");  // not UTF-8
  const ExpectError damaged("is damaged");
  ahead = 50h;
  EXPECT_TRUE(waitFor([&] { return ren.Get("/my/appeals").code() == 2002; }));
}

// Otherwise another program that looks into the world takes its journal away, and what was played since then
// is lost if the server is killed. Closing the file anywhere in the server would release the lock.
TEST(StateFile, IsLockedWhileItIsOpen) {
  const engine::TempFolder folder;
  const auto file = folder / "world.db";
  for (const char* start : {"a new world", "an older one"}) {
    const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    {
      const StateFile state(file);
      struct flock lock{.l_type = F_WRLCK, .l_whence = SEEK_SET};
      ASSERT_EQ(fcntl(handle, F_OFD_GETLK, &lock), 0);
      EXPECT_NE(lock.l_type, F_UNLCK) << start;
    }
    close(handle);
  }
}

TEST(StateFile, WhereItIsGoneOrEmptyTheCopyTakesItsPlace) {
  const engine::TempFolder folder;
  const auto file = folder / "world.db", journal = folder / "world.db-wal";
  StateFile(file).store()->Run("INSERT INTO accounts VALUES('', 'AA', 0, '')");
  const ExpectError aside("can't be read and starts anew");
  for (const bool isGone : {true, false}) {
    std::filesystem::remove(file);
    if (!isGone) engine::WriteFile(file, "");
    engine::WriteFile(journal, "of the file that is gone");
    StateFile state(file);
    EXPECT_TRUE(state.store()->Query("SELECT 1 FROM accounts WHERE account = 'AA'").Next()) << isGone;
  }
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

TEST(StateFile, GoesOnWithoutACopyThatTheDiskHasNoRoomFor) {
  const engine::TempFolder folder;
  const auto file = folder / "world.db", copy = folder / "world.db.copy";
  StateFile(file).store()->Run("INSERT INTO things VALUES('', 'image', '', randomblob(200000))");
  const std::string before = engine::ReadFile(copy).value();
  {
    const ExpectError error("no copy");
    const FullDisk full(100'000);
    StateFile state(file);
    ASSERT_NE(state.store(), nullptr);
    state.store()->Run("INSERT INTO accounts VALUES('', 'AA', 0, '')");
  }
  EXPECT_EQ(engine::ReadFile(copy), before);
  for (const auto& left : std::filesystem::directory_iterator(file.parent_path()))
    EXPECT_TRUE(left == file || left == copy || left.path().extension() == ".sum") << left;
}

// A client that has lost a reply repeats the request. Without the stored reply, the player would pay twice.
TEST(StateFile, KeepsAnswersHoweverTheClockWasSet) {
  constexpr int64_t kDay = 86'400, kYear = 365 * kDay;
  for (const int64_t wrong : {kYear, -kYear}) {
    const engine::TempFolder folder;
    const auto file = folder / "world.db";
    const char* kAnswer = "INSERT INTO answers VALUES('', ?, '', unixepoch() + ?)";
    {
      StateFile state(file);
      state.store()->Run(kAnswer, "POST /my/walkStonesShop 1", -kDay);
      state.store()->Run(kAnswer, "POST /my/walkStonesShop 2", wrong);
      state.store()->Run(kAnswer, "PUT /my/states/random 3", -2 * kDay);
      state.store()->Run(kAnswer, "PUT /my/states/visit 4", -2 * kDay);
      state.store()->Run(kAnswer, "PUT /my/states/visit 5", int64_t(0));
    }
    StateFile state(file);
    auto row = state.store()->Query("SELECT group_concat(substr(request, -1), '') FROM answers");
    ASSERT_TRUE(row.Next());
    EXPECT_EQ(row.Text(0), "1235") << wrong;
  }
}

}  // namespace
}  // namespace server
