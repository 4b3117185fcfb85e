#include <gtest/gtest.h>
#include <signal.h>
#include <spdlog/sinks/ostream_sink.h>
#include <spdlog/spdlog.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <sstream>

#include "engine/files/files.h"
#include "engine/files/full_folders.h"
#include "engine/services/folders.h"
#include "engine/services/preferences.h"
#include "engine/services/protected_store.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/full_disk.h"
#include "tests/support/log_guard.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

unsigned Rights(const fs::path& path) {
  struct stat info{};
  return stat(path.c_str(), &info) == 0 ? info.st_mode & 0777 : 0;
}

class KeepingTest : public testing::Test {
 protected:
  TempFolder folder;
  const fs::path file = folder / "preferences.json";
};

TEST_F(KeepingTest, PreferencesKeepTheirTypesAndForgetWhatIsDeleted) {
  {
    FilePreferences p(file);
    EXPECT_FALSE(p.Has("volume"));
    EXPECT_EQ(p.Get<float>("volume", 0.7f), 0.7f);
    p.Set("volume", 1.f);
    p.Set("odd", 0.1f);
    p.Set("rank", -2147483647);
    p.Set("name", "あるく \"人\"\n");
    p.Set("old", 1);
    p.Delete("old");
    EXPECT_TRUE(p.Flush());
    p.Set("unsaved", 1);
  }
  const FilePreferences p(file);
  EXPECT_EQ(p.Get<float>("volume"), 1.f);
  EXPECT_EQ(p.Get<float>("odd"), 0.1f);
  EXPECT_EQ(p.Get<std::int32_t>("rank"), -2147483647);
  EXPECT_EQ(p.Get<std::string>("name"), "あるく \"人\"\n");
  EXPECT_EQ(p.Get<std::int32_t>("name", 5), 5);  // the default, as `name` was stored as a string
  EXPECT_FALSE(p.Has("old"));
  EXPECT_FALSE(p.Has("unsaved"));
}

TEST_F(KeepingTest, PreferencesSurviveBeingKilledInTheMiddleOfAWrite) {
  std::minstd_rand random(7);
  int last = 0;
  for (int round = 0; round < 60; ++round) {
    int saved[2];  // a pipe on which the child reports its first save, however slow the machine is
    ASSERT_EQ(pipe(saved), 0);
    const pid_t child = fork();
    if (child == 0) {
      FilePreferences p(file);
      for (int i = last + 1;; ++i) {
        p.Set("first", i);
        p.Set("long", std::string(50000, static_cast<char>('a' + i % 26)));
        p.Set("zlast", i);
        p.Flush();
        if (i == last + 1 && write(saved[1], "", 1) != 1) _exit(1);
      }
    }
    close(saved[1]);
    char byte;
    ASSERT_EQ(read(saved[0], &byte, 1), 1);
    close(saved[0]);
    usleep(random() % 5000);
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    const FilePreferences p(file);
    const int first = p.Get<std::int32_t>("first");
    ASSERT_EQ(first, p.Get<std::int32_t>("zlast"));
    ASSERT_GT(first, last);
    last = first;
  }
}

TEST_F(KeepingTest, FullDiskIsSaidOnceAndLeavesTheOldFileWhole) {
  FilePreferences p(file);
  p.Set("name", "short");
  ASSERT_TRUE(p.Flush());
  p.Set("name", std::string(5000, 'x'));
  {
    FullDisk full(1000);
    ExpectError expected("can't save " + file.string());
    EXPECT_FALSE(p.Flush());
    EXPECT_FALSE(p.Flush());
    EXPECT_EQ(expected.seen, 1);
    EXPECT_EQ(FullFolders::First()->path, folder.path);
  }
  FullFolders::tryEvery = {};
  EXPECT_FALSE(FullFolders::First());
  EXPECT_EQ(FilePreferences(file).Get<std::string>("name"), "short");
  EXPECT_TRUE(p.Flush());
  EXPECT_EQ(FilePreferences(file).Get<std::string>("name").size(), 5000u);
  EXPECT_EQ(std::distance(fs::directory_iterator(folder.path), {}), 1);  // no incomplete file remains
}

TEST_F(KeepingTest, AFileThatGrowsKeepsItsLinesOnAFullDisk) {
  ASSERT_TRUE(AppendToFile(file, "\nfirst\n"));
  {
    FullDisk full(10);
    ExpectError expected("can't save " + file.string());
    EXPECT_FALSE(AppendToFile(file, "\nsecond\n"));
    EXPECT_FALSE(AppendToFile(file, "\nsecond\n"));
    EXPECT_EQ(expected.seen, 1);
  }
  EXPECT_TRUE(AppendToFile(file, "\nthird\n"));
  EXPECT_EQ(ReadFile(file), "\nfirst\n\nse\nthird\n");
}

TEST_F(KeepingTest, UnreadablePreferencesAreKeptAsideAndNamed) {
  WriteFile(file, R"({"name": "Aoi",)");
  ExpectError expected("can't be read");
  FilePreferences p(file);
  EXPECT_FALSE(p.Has("name"));
  EXPECT_TRUE(p.Flush());
  const auto aside = TakeSetAside();
  ASSERT_TRUE(aside);
  EXPECT_EQ(ReadFile(*aside), R"({"name": "Aoi",)");
  EXPECT_FALSE(TakeSetAside());
}

TEST_F(KeepingTest, SecretsAreClosedToOthersAndStayOutOfLogs) {
  std::ostringstream log;
  const auto sink = std::make_shared<spdlog::sinks::ostream_sink_mt>(log);
  const auto level = spdlog::get_level();
  spdlog::default_logger()->sinks().push_back(sink);
  spdlog::set_level(spdlog::level::trace);
  const fs::path closed = folder / "protected";
  {
    FileProtectedStore store(closed);
    EXPECT_TRUE(store.Set("SECRET_KEY", "hunter2"));
  }
  ASSERT_TRUE(fs::exists(closed / "secrets.json"));
  EXPECT_EQ(Rights(closed), 0700u);
  EXPECT_EQ(Rights(closed / "secrets.json"), 0600u);

  chmod(closed.c_str(), 0755);  // as if the folder had been copied from elsewhere
  chmod((closed / "secrets.json").c_str(), 0644);
  FileProtectedStore store(closed);
  EXPECT_EQ(Rights(closed), 0700u);
  EXPECT_EQ(Rights(closed / "secrets.json"), 0600u);
  EXPECT_EQ(store.Get("SECRET_KEY"), "hunter2");
  {
    FullDisk full(4);
    ExpectError expected("can't save");
    EXPECT_FALSE(store.Set("OTHER", "hunter3"));
  }
  EXPECT_TRUE(store.Delete("SECRET_KEY"));
  EXPECT_FALSE(FileProtectedStore(closed).Has("SECRET_KEY"));

  spdlog::set_level(level);
  spdlog::default_logger()->sinks().pop_back();
  EXPECT_NE(log.str().find("can't save"), std::string::npos);
  EXPECT_EQ(log.str().find("hunter"), std::string::npos);
}

TEST_F(KeepingTest, FoldersFollowTheDesktopOrStandTogether) {
  const Folders together = FindFolders("game", folder / "all");
  EXPECT_EQ(together.cache, folder / "all/cache");
  EXPECT_EQ(Rights(together.state), 0700u);

  setenv("HOME", (folder / "home").c_str(), 1);
  setenv("XDG_CONFIG_HOME", (folder / "config").c_str(), 1);
  setenv("XDG_DATA_HOME", "not/absolute", 1);
  const Folders apart = FindFolders("game");
  EXPECT_EQ(apart.settings, folder / "config/game");
  EXPECT_EQ(apart.data, folder / "home/.local/share/game");
  EXPECT_TRUE(fs::is_directory(apart.data));

  WriteFile(file, "a file where a folder should be");
  ExpectError expected("can't make the folder");
  FindFolders("game", file);
  EXPECT_EQ(expected.seen, 1);
}

}  // namespace
}  // namespace engine
