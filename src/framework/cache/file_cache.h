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

// The disk cache of downloaded files, keyed by URL and divided into partitions by URL. Class-level: the
// process has one. Main thread only; transfers write their files on other threads, but the cache looks at a
// file only after its transfer was reported finished.
class FileCache {
 public:
  using Time = std::chrono::system_clock::time_point;
  static constexpr std::uint64_t kNoLimit = 0;

  // A partition with a limit or with expiry keeps an index; in others every file that exists is valid for
  // ever.
  struct PartitionConfig {
    std::function<bool(std::string_view url)> matcher;
    std::uint64_t limitSize = kNoLimit;  // bytes
    bool respectMaxAge = false;
  };
  // By partition id, in the order in which the matchers are tried.
  using Settings = std::vector<std::pair<std::string, PartitionConfig>>;

  // Set before Initialize.
  struct Location {
    std::filesystem::path directory;  // the app's folder for what may be deleted at any time
    // File names are hashed with it. Another key hides the files stored under the old one.
    std::string key = "store_tag_1975";
  };
  static void SetLocation(Location location);
  static std::filesystem::path CacheDirectoryRoot();

  // Makes the partitions, and the fallback "rescue" for URLs that none accepts. Does nothing while they
  // exist.
  static void Initialize(Settings settings);
  static void Finalize();

  static bool HasCache(const std::string& url);
  static std::filesystem::path GetCacheFilePath(const std::string& url);
  static std::string GetCacheURL(const std::string& url);
  // Records the file just written for a URL and evicts what exceeds the limit. Throws
  // std::filesystem::filesystem_error when the file is gone.
  static void AddCacheDBEntry(const std::string& url, const std::filesystem::path& path, Time expire);
  static void CreateCache(const std::string& url, std::string_view bytes, Time expire);
  static std::optional<std::string> GetCache(const std::string& url);
  // For a file that its reader rejects too: the next request loads it anew.
  static void RemoveCacheByFilepath(const std::string& url, const std::filesystem::path& path);
  static void ClearCacheByPartitionId(std::string_view id);
  static void ClearCacheAll();
};

}  // namespace framework
