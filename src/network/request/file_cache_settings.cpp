#include "network/request/file_cache_settings.h"

#include "framework/cache/file_cache.h"
#include "network/request/network_config.h"

namespace network {
namespace {

using Url = std::string_view;

constexpr std::uint64_t kMiB = 1024 * 1024;
constexpr std::uint64_t kMostOfMap = 50 * kMiB;
constexpr std::uint64_t kMostOfPictures = 50 * kMiB;
constexpr std::uint64_t MyTilesCacheLimit = 50 * kMiB;

// Whether a URL lies below an endpoint. An endpoint that isn't known yet matches no URL.
bool Below(Url url, Url endpoint, Url path = "") {
  return !endpoint.empty() && url.starts_with(endpoint) && url.substr(endpoint.size()).starts_with(path);
}

}  // namespace

void FileCacheSettings::Apply() {
  using Config = NetworkConfig;
  constexpr auto kNoLimit = framework::FileCache::kNoLimit;
  framework::FileCache::Initialize({
      {"master", {[](Url url) { return Below(url, Config::GetMasterPbfEndpoint()); }, kNoLimit, false}},
      {"assets", {[](Url url) { return Below(url, Config::GetAssetBundleEndpoint()); }, kNoLimit, false}},
      {"map",
       {[](Url url) {
          return Below(url, Config::GetBlocksEndpoint()) || Below(url, Config::GetMapsJpEndpoint());
        },
        kMostOfMap, true}},
      {"spot", {[](Url url) { return Below(url, Config::GetResourceEndpoint()); }, kMostOfPictures, true}},
      {"myTiles",
       {[](Url url) { return Below(url, Config::GetEapiEndpoint(), "/my/tiles"); }, MyTilesCacheLimit, true}},
  });
}

}  // namespace network
