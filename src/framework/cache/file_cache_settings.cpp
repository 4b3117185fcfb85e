/*
 * Sorts download URLs into five cache partitions by how the URL starts, and hands the table to
 * FileCache::Initializer. The matchers hold a copy of the endpoints function and call it again for
 * each URL, so a changed endpoint needs no new table.
 */
#include "framework/cache/file_cache_settings.h"

#include "framework/cache/file_cache.h"

namespace framework {
namespace {

constexpr std::uint64_t kMiB = 1024 * 1024;
// 50 * 1048576 = 52428800 bytes.
constexpr std::uint64_t MapDataCacheLimit = 50 * kMiB;
constexpr std::uint64_t SpotImageCacheLimit = 50 * kMiB;
constexpr std::uint64_t MyTilesCacheLimit = 50 * kMiB;

// An endpoint that isn't known yet takes no URL.
bool Below(std::string_view url, std::string_view endpoint, std::string_view path = "") {
  // Every text starts with an empty one, so an unknown endpoint would otherwise match. For
  // endpoint "ab" and path "/my/tiles", "ab/my/tiles/7" matches and "ab/my" doesn't.
  return !endpoint.empty() && url.starts_with(endpoint) && url.substr(endpoint.size()).starts_with(path);
}

}  // namespace

void FileCacheSettings::Apply(std::function<const CacheEndpoints&()> endpoints) {
  using Url = std::string_view;
  constexpr auto kNoLimit = FileCache::PartitionSizeNoLimit;
  FileCache::Initializer({
      {"master", {[=](Url url) { return Below(url, endpoints().masterData); }, kNoLimit, false}},
      {"assets", {[=](Url url) { return Below(url, endpoints().assetBundle); }, kNoLimit, false}},
      {"map",
       {[=](Url url) { return Below(url, endpoints().geoblocks) || Below(url, endpoints().maps); },
        MapDataCacheLimit, true}},
      {"spot", {[=](Url url) { return Below(url, endpoints().resource); }, SpotImageCacheLimit, true}},
      {"myTiles",
       {[=](Url url) { return Below(url, endpoints().eApi, "/my/tiles"); }, MyTilesCacheLimit, true}},
  });
}

}  // namespace framework
