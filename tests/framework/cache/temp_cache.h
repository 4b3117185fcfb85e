#pragma once

#include <filesystem>
#include <string>

#include "engine/files/files.h"
#include "framework/cache/file_cache.h"
#include "framework/database/sqlite_file.h"
#include "tests/engine/services/temp_folder.h"

using engine::ReadFile;

// Returns the first value of a query, through a separate connection.
inline std::string Query(const std::filesystem::path& database, const std::string& sql) {
  framework::SqliteFile file(database);
  auto row = file.Query(sql.c_str());
  return row.Next() ? row.Text(0) : "";
}

inline auto StartsWith(std::string prefix) {
  return [prefix](std::string_view url) { return url.starts_with(prefix); };
}

// A file cache in a temporary directory. The partition "map" has an index and expiry, "master" keeps its
// files forever.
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
  // The prefixes of the URLs in each partition. Tests with a server use its address.
  std::string mapUrl = "http://map/", masterUrl = "http://master/";
};
