#include <gmock/gmock.h>

#include <atomic>
#include <cstdlib>
#include <random>

#include "engine/files/part_file.h"
#include "tests/framework/cache/temp_cache.h"
#include "tests/framework/connection/live_connection.h"
#include "tests/framework/http/raw_server.h"
#include "tests/support/rounds.h"
#include "tests/support/victim.h"

// A process that downloads into the file cache is killed at a random moment, again and again, over the same
// directory.

namespace {

using namespace framework;
using framework::FileCache;
namespace fs = std::filesystem;

constexpr int kDownloads = 50;

std::string Target(int i) { return (i % 2 == 0 ? "/map/" : "/master/") + std::to_string(i); }

// Returns the correct content for a URL, up to a megabyte.
std::string ContentOf(const std::string& target) {
  std::minstd_rand random(static_cast<unsigned>(std::hash<std::string>()(target)));
  std::string content(random() % (1 << 20), '\0');
  for (std::size_t i = 0; i < content.size(); i += 64) content[i] = static_cast<char>(random());
  return content;
}

void StartCache(const fs::path& directory, const std::string& server) {
  FileCache::SetLocation({directory});
  FileCache::Initialize({{"map", {StartsWith(server + "/map"), 10 << 20, true}},
                         {"master", {StartsWith(server + "/master"), 0, false}}});
}

// Runs in a separate process. Removes all files from the cache and downloads them again, until it is killed.
TEST(KilledDownload, DISABLED_Victim) {
  Victim::DieWithParent();
  const std::string server = std::getenv("WALKMAP_SERVER");
  StartCache(std::getenv("WALKMAP_DIRECTORY"), server);
  LiveConnection live;
  for (;;) {
    int finished = 0;
    for (int i = 0; i < kDownloads; ++i) {
      const std::string url = server + Target(i);
      FileCache::RemoveCacheByFilepath(url, FileCache::GetCacheFilePath(url));
      const auto count = [&](Connector*) { ++finished; };
      live.manager.Send({.url = url, .cached = true, .onFinish = count, .onError = count},
                        framework::Parallels::Immediate);
    }
    live.RunUntil([&] { return finished == kDownloads; });
  }
}

TEST(KilledDownload, EveryLaterStartServesOnlyWholeFiles) {
  std::atomic<unsigned> requests = 0;
  RawServer server([&](auto& client) {
    for (std::string request; !(request = client.Read()).empty();) {
      ++requests;
      const std::string content = ContentOf(request.substr(4, request.find(' ', 4) - 4));
      client.Send(
          "HTTP/1.1 200 OK\r\nDate: Fri, 01 Jan 2100 00:00:00 GMT\r\nCache-Control: max-age=60\r\n"
          "Content-Length: " +
          std::to_string(content.size()) + "\r\n\r\n");
      client.Send(content);
    }
  });
  engine::TempFolder directory;
  ::setenv("WALKMAP_SERVER", server.Url("").c_str(), 1);
  ::setenv("WALKMAP_DIRECTORY", directory.path.c_str(), 1);

  std::mt19937 random(std::random_device{}());
  int served = 0, interrupted = 0;
  PlayRounds(12, [&](int) {
    Victim victim("KilledDownload");
    // The process is killed at any point of its first two rounds of downloads, however fast this machine is.
    for (const unsigned last = requests + 1 + random() % (2 * kDownloads);
         requests < last && victim.isAlive();) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    std::this_thread::sleep_for(std::chrono::microseconds(random() % 20000));
    ASSERT_TRUE(victim.Kill()) << "the victim ended by itself";

    const auto isPart = [](const fs::path& path) { return path.extension() == engine::PartFile::kSuffix; };
    const auto parts = [&] {
      int count = 0;
      for (const auto& entry : fs::recursive_directory_iterator(directory.path))
        count += isPart(entry.path());
      return count;
    };
    interrupted += parts() > 0;
    if (const fs::path index = directory.path / "cache/map/entries.db"; fs::exists(index)) {
      EXPECT_EQ(Query(index, "PRAGMA integrity_check"), "ok");
    }
    StartCache(directory.path, server.Url(""));
    EXPECT_EQ(parts(), 0);
    for (int i = 0; i < kDownloads; ++i) {
      const std::optional<std::string> content = FileCache::GetCache(server.Url(Target(i)));
      if (!content) continue;
      ++served;
      EXPECT_TRUE(*content == ContentOf(Target(i))) << "a file is broken";
    }
    FileCache::Finalize();
  });
  std::cout << interrupted << " kills within a file, " << served << " whole files served later\n";
  EXPECT_GT(served, 0);
  EXPECT_GT(interrupted, 0);
}

}  // namespace
