#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_set>
#include <vector>

#include "framework/database/sqlite_file.h"

namespace framework {

// The index of one cache partition: an SQLite database with a row for each file. It gives files an expiry,
// and names the files to evict when the partition outgrows its limit. An index that can't be read counts as
// empty and is rebuilt.
class FileCacheDatabase {
 public:
  using Time = std::chrono::system_clock::time_point;
  static constexpr std::string_view kFileName = "entries.db";
  static constexpr std::size_t kKeyLength = 64;
  static constexpr int kCheckedAtOnce = 100;
  static constexpr int kMostRounds = 100;

  // `limitSize` is in bytes; 0 means no limit.
  FileCacheDatabase(std::filesystem::path directory, std::uint64_t limitSize, bool respectMaxAge);

  // Whether a file has expired or has no row.
  bool Expired(const std::string& key);
  // Adds or replaces the row of a file. Returns the keys of the files to delete because of the limit, oldest
  // first; their rows stay until RemoveEntries.
  std::vector<std::string> CreateEntry(const std::filesystem::path& path, std::uint64_t size, Time expire);
  void RemoveEntry(const std::filesystem::path& path);
  void RemoveEntries(const std::vector<std::string>& keys);
  void UpdateLastAccess(const std::filesystem::path& path);
  std::unordered_set<std::string> Keys();
  // Closes the database. The next use opens it and sums up the file sizes again.
  void Close() { file_.reset(); }

  static std::string KeyFromPath(const std::filesystem::path& path);

 private:
  template <class F>
  auto Use(F&& work) -> std::invoke_result_t<F, SqliteFile&>;
  SqliteFile& Open();
  std::vector<std::string> FindKeysOverLimit(SqliteFile& file);

  std::optional<SqliteFile> file_;
  std::filesystem::path dbFilePath_;
  std::uint64_t limitSize_;
  bool respectMaxAge_;
  std::uint64_t currentTotal_ = 0;
};

}  // namespace framework
