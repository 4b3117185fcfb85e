#pragma once

#include <filesystem>
#include <string>

#include "engine/files/files.h"
#include "framework/cache/file_cache.h"
#include "framework/database/sqlite_file.h"
#include "tests/engine/services/temp_folder.h"

using engine::ReadFile;

// The first column of the first row that an index answers, through a connection of its own.
inline std::string Query(const std::filesystem::path& database, const std::string& sql) {
  framework::SqliteFile file(database);
  auto row = file.Query(sql.c_str());
  return row.Next() ? row.Text(0) : "";
}

inline auto StartsWith(std::string prefix) {
  return [prefix](std::string_view url) { return url.starts_with(prefix); };
}

// A file cache in a directory of its own: "map" has an index and expiry, "master" keeps files for ever.
struct TempCache {
  explicit TempCache(std::uint64_t mapLimit = 1000) : mapLimit(mapLimit) {
    framework::FileCache::SetLocation({directory.path});
    Start();
  }
  ~TempCache() { framework::FileCache::Finalize(); }

  void Start() {
    framework::FileCache::Initialize(
        {{"map", {StartsWith(mapUrl), mapLimit, true}}, {"master", {StartsWith(masterUrl), 0, false}}});
  }
  void Restart() {
    framework::FileCache::Finalize();
    Start();
  }

  engine::TempFolder directory;
  std::uint64_t mapLimit;
  // Where a test has a server, the URLs of its partitions begin there.
  std::string mapUrl = "http://map/", masterUrl = "http://master/";
};
