#include "framework/cache/file_cache.h"

#include <gmock/gmock.h>

#include <ctime>

#include "engine/files/part_file.h"
#include "tests/framework/cache/temp_cache.h"

namespace {

using namespace std::chrono_literals;
using engine::PartFile;
using framework::FileCache;
namespace fs = std::filesystem;

FileCache::Time Now() { return std::chrono::system_clock::now(); }

struct FileCacheTest : testing::Test {
  void Store(const std::string& url, std::size_t size, FileCache::Time expire = Now() + 1h) {
    FileCache::CreateCache(url, std::string(size, 'x'), expire);
  }
  // Sets the last access to a file back by some minutes.
  void Age(const std::string& url, int minutes) {
    const std::string key = FileCache::GetCacheFilePath(url).filename();
    Query(index, "UPDATE Entry SET LastAccess = datetime(" + std::to_string(began - minutes * 60) +
                     ", 'unixepoch') WHERE Key = '" + key + "'");
  }

  const std::time_t began = std::time(nullptr);  // all files count their age from here
  TempCache cache;
  fs::path root = cache.directory.path / "cache";
  fs::path index = root / "map/entries.db";
};

TEST_F(FileCacheTest, FileNameIsTheKeyedHashOfTheUrl) {
  // The expected name is the output of: echo -n http://map/1 | openssl dgst -sha256 -hmac store_tag_1975
  EXPECT_EQ(FileCache::GetCacheFilePath("http://map/1"),
            root / "map" / "45672cad46938210af51efc72ed462fc826980abd1b3744edf8cb4353e367703");
  EXPECT_EQ(FileCache::GetCacheURL("http://map/1"),
            "file://" + FileCache::GetCacheFilePath("http://map/1").string());
}

TEST_F(FileCacheTest, IndexedFilesCountOnlyWithARowThatHasNotExpired) {
  Store("http://map/fresh", 10);
  Store("http://map/stale", 10, Now() - 2s);
  engine::WriteFile(FileCache::GetCacheFilePath("http://map/no row"), "x");
  EXPECT_TRUE(FileCache::HasCache("http://map/fresh"));
  EXPECT_FALSE(FileCache::HasCache("http://map/stale"));
  EXPECT_FALSE(FileCache::HasCache("http://map/no row"));

  fs::remove(FileCache::GetCacheFilePath("http://map/fresh"));
  EXPECT_FALSE(FileCache::HasCache("http://map/fresh"));
}

TEST_F(FileCacheTest, PartitionsWithoutIndexServeWhateverExists) {
  for (const std::string url : {"http://master/Item.pbf", "http://elsewhere/picture"}) {
    EXPECT_FALSE(FileCache::HasCache(url));
    Store(url, 5000, Now() - 1h);
    EXPECT_EQ(FileCache::GetCache(url), std::string(5000, 'x'));
  }
  EXPECT_TRUE(fs::exists(root / "rescue"));
  EXPECT_FALSE(fs::exists(root / "master/entries.db"));
}

TEST_F(FileCacheTest, EvictsTheOldestFilesAndAmongEquallyOldTheLargest) {
  Store("http://map/old", 300);
  Store("http://map/older small", 100);
  Store("http://map/older large", 200);
  Store("http://map/new", 400);
  Age("http://map/old", 1);
  Age("http://map/older small", 5);
  Age("http://map/older large", 5);

  Store("http://map/newest", 150);  // 150 bytes too many: of the two oldest files, only the larger one goes
  EXPECT_FALSE(fs::exists(FileCache::GetCacheFilePath("http://map/older large")));
  for (const std::string name : {"old", "older small", "new", "newest"}) {
    EXPECT_TRUE(FileCache::HasCache("http://map/" + name)) << name;
  }
  EXPECT_EQ(Query(index, "SELECT sum(Size) FROM Entry"), "950");
}

TEST_F(FileCacheTest, ReplacedAndRemovedFilesNoLongerCountAgainstTheLimit) {
  Store("http://map/kept", 400);
  Age("http://map/kept", 5);
  for (int i = 0; i < 5; ++i) Store("http://map/replaced", 500);
  for (int i = 0; i < 5; ++i) {
    Store("http://map/removed", 100);
    FileCache::RemoveCacheByFilepath("http://map/removed", FileCache::GetCacheFilePath("http://map/removed"));
    EXPECT_FALSE(FileCache::HasCache("http://map/removed"));
  }
  EXPECT_TRUE(FileCache::HasCache("http://map/kept"));
}

TEST_F(FileCacheTest, ReadingAFileMakesItYoung) {
  Store("http://map/read", 500);
  Store("http://map/unread", 500);
  Age("http://map/read", 9);
  Age("http://map/unread", 5);
  EXPECT_TRUE(FileCache::GetCache("http://map/read"));
  Store("http://map/new", 100);
  EXPECT_TRUE(FileCache::HasCache("http://map/read"));
  EXPECT_FALSE(FileCache::HasCache("http://map/unread"));
}

TEST_F(FileCacheTest, ClearedPartitionsStartAgainFromNothing) {
  Store("http://map/1", 900);
  Store("http://master/1", 10);
  FileCache::ClearCacheByPartitionId("unknown");
  FileCache::ClearCacheByPartitionId("map");
  EXPECT_FALSE(fs::exists(root / "map"));
  EXPECT_TRUE(FileCache::HasCache("http://master/1"));

  Store("http://map/2", 900);  // if the first file still counted, this would evict a file
  EXPECT_TRUE(FileCache::HasCache("http://map/2"));

  FileCache::ClearCacheAll();
  EXPECT_FALSE(fs::exists(root));
  Store("http://map/2", 900);
  EXPECT_TRUE(FileCache::HasCache("http://map/2"));
}

TEST_F(FileCacheTest, ALaterRunFindsTheFilesAndRemovesWhatAKilledOneLeft) {
  Store("http://map/1", 10);
  Store("http://master/1", 10);
  const fs::path notIndexed = FileCache::GetCacheFilePath("http://map/not indexed");
  engine::WriteFile(notIndexed, "x");
  engine::WriteFile(root / "map/abc.1-1.part", "x");
  engine::WriteFile(root / "master/abc.1-1.part", "x");

  cache.Restart();
  EXPECT_TRUE(FileCache::HasCache("http://map/1"));
  EXPECT_TRUE(FileCache::HasCache("http://master/1"));
  EXPECT_FALSE(fs::exists(notIndexed));
  EXPECT_FALSE(fs::exists(root / "map/abc.1-1.part"));
  EXPECT_FALSE(fs::exists(root / "master/abc.1-1.part"));
}

TEST_F(FileCacheTest, ADamagedIndexIsBuiltAnew) {
  Store("http://map/1", 10);
  FileCache::Finalize();
  fs::remove(root / "map/entries.db-wal");
  engine::WriteFile(index, std::string(5000, '?'));
  cache.Start();
  EXPECT_FALSE(FileCache::HasCache("http://map/1"));
  Store("http://map/1", 10);
  EXPECT_TRUE(FileCache::HasCache("http://map/1"));
}

TEST_F(FileCacheTest, RecordingAFileThatIsGoneFails) {
  for (const std::string url : {"http://map/1", "http://master/1"}) {
    EXPECT_THROW(FileCache::AddCacheDBEntry(url, FileCache::GetCacheFilePath(url), Now()),
                 fs::filesystem_error);
  }
  EXPECT_THROW(FileCache::RemoveCacheByFilepath("http://map/1", root / "map/short name"),
               std::invalid_argument);
}

TEST_F(FileCacheTest, APartFileShowsOnlyOnceComplete) {
  const fs::path target = cache.directory.path / "new/folder/file";
  {
    PartFile abandoned(target);
    abandoned.Write("half");
  }
  EXPECT_TRUE(fs::is_empty(target.parent_path()));
  PartFile first(target), second(target);
  first.Write("first");
  second.Write("second");
  first.Commit();
  EXPECT_EQ(ReadFile(target), "first");
  second.Commit();
  EXPECT_EQ(ReadFile(target), "second");
}

}  // namespace
