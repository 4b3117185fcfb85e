#pragma once

#include <chrono>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace framework {

// The disk cache of downloaded files, keyed by URL and divided into partitions by URL. All members are
// static, because the process has one cache. Main thread only; transfers write their files on other threads,
// but the cache looks at a file only after its transfer was reported finished.
class FileCache {
 public:
  using Time = std::chrono::system_clock::time_point;
  static constexpr std::uint64_t kNoLimit = 0;

  // A partition with a size limit or with expiry keeps an index of its files. In other partitions, a file is
  // valid for as long as it exists.
  struct PartitionConfig {
    std::function<bool(std::string_view url)> matcher;
    std::uint64_t limitSize = kNoLimit;  // bytes
    bool respectMaxAge = false;
  };
  // Pairs of partition id and configuration, in the order in which the matchers are tried.
  using Settings = std::vector<std::pair<std::string, PartitionConfig>>;

  // Where the cache keeps its files. Must be set before Initialize.
  struct Location {
    std::filesystem::path directory;  // the app's folder for files that the system may delete
    // The key with which URLs are hashed into file names. After a change, files stored under the old key
    // aren't found any more.
    std::string key = "store_tag_1975";
  };
  static void SetLocation(Location location);
  static std::filesystem::path CacheDirectoryRoot();

  // Creates the partitions, and the partition "rescue" for URLs that no other one accepts. Does nothing if
  // they exist already.
  static void Initialize(Settings settings);
  static void Finalize();

  static bool HasCache(const std::string& url);
  static std::filesystem::path GetCacheFilePath(const std::string& url);
  static std::string GetCacheURL(const std::string& url);
  // Records the file just written for a URL, and deletes old files if the partition exceeds its limit. Throws
  // std::filesystem::filesystem_error when the file is gone.
  static void AddCacheDBEntry(const std::string& url, const std::filesystem::path& path, Time expire);
  static void CreateCache(const std::string& url, std::string_view bytes, Time expire);
  static std::optional<std::string> GetCache(const std::string& url);
  // Deletes a cached file, for example because its reader rejects it. The next request downloads it again.
  static void RemoveCacheByFilepath(const std::string& url, const std::filesystem::path& path);
  static void ClearCacheByPartitionId(std::string_view id);
  static void ClearCacheAll();
};

}  // namespace framework
