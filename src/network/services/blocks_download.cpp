#include "network/services/blocks_download.h"

#include <stdexcept>

#include "engine/address/address.h"
#include "framework/cache/file_cache.h"
#include "framework/objects/background.h"
#include "network/request/network_config.h"
#include "tiles/decode_tile.h"

namespace network::services {

void BlocksDownload::Load(std::string resource, const glm::ivec3& tileCoord,
                          std::function<void(Tile)> onSuccess) {
  Clear();
  baseUri_ = NetworkConfig::GetBlocksEndpoint();
  resource_ = std::move(resource);
  const SendOptions options{.onFailure =
                                [onSuccess](const ErrorInfo& error) {
                                  if (error.status != NetworkError::STATUS_NOT_FOUND) return false;
                                  framework::Call(onSuccess, nullptr);
                                  return true;
                                },
                            .parallel = Parallels::P0};
  // If a file can't be decoded, it is downloaded once more and decoded without a worker thread. If that fails
  // too, the download has failed like any other.
  const auto again = [=, this, self = shared_from_this()] {
    framework::FileCache::RemoveCacheByFilepath(url(), framework::FileCache::GetCacheFilePath(url()));
    CacheableGet(
        [=](const std::string& bytes) {
          const Tile tile = tiles::DecodeTile(bytes, tileCoord);
          if (tile == nullptr) throw std::runtime_error("no blocks");
          framework::Call(onSuccess, tile);
        },
        options);
  };
  CacheableGet(
      [=](const std::string& bytes) {
        const auto take = [=](const Tile& tile) {
          if (tile != nullptr) return framework::Call(onSuccess, tile);
          again();
        };
        framework::Background::Run([=] { return tiles::DecodeTile(bytes, tileCoord); }, take);
      },
      options);
}

void RegionShapes::Request(const std::string& regionId, std::function<void(Tile)> onSuccess) {
  Load("within/" + engine::Escaped(regionId), glm::ivec3(0), std::move(onSuccess));
}

}  // namespace network::services
