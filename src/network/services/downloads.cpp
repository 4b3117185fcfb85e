#include "network/services/downloads.h"

#include <spdlog/spdlog.h>

#include "engine/address/address.h"
#include "framework/cache/file_cache.h"
#include "network/request/network_config.h"

namespace network::services {
namespace {

// Lets the game go on without a picture that can't be loaded. Unless the server has refused it, there is a
// second attempt first.
std::function<bool(const ErrorInfo&)> IfMissing(std::function<void()> then) {
  return [then = std::move(then)](const ErrorInfo& error) {
    if (error.status >= 500 && error.currentErrorCount == 0) return false;
    then();
    return true;
  };
}

// Lets the map go on without a picture that is missing, or arrived damaged twice, until it is needed again.
std::function<bool(const ErrorInfo&)> IfNoPicture(std::function<void()> then) {
  return [then = std::move(then)](const ErrorInfo& error) {
    const bool isDamaged = error.status == BaseRequest::Error::Client && error.currentErrorCount > 0;
    if (error.status != NetworkError::STATUS_NOT_FOUND && !isDamaged) return false;
    then();
    return true;
  };
}

std::string TilePath(int zoomLevel, int x, int y) { return fmt::format("{}/{}/{}", zoomLevel, x, y); }

}  // namespace

void DropDownload(const std::string& url) {
  using framework::FileCache;
  FileCache::RemoveCacheByFilepath(url, FileCache::GetCacheFilePath(url));
}

void GeomapBlock::Request(int zoomLevel, int x, int y, std::function<void(Tile)> onSuccess) {
  Load(TilePath(zoomLevel, x, y), {x, y, zoomLevel}, std::move(onSuccess));
}

void RasterImage::Request(int zoomLevel, int x, int y, OnTexture onSuccess) {
  Clear();
  baseUri_ = NetworkConfig::GetMapsJpEndpoint();
  const int last = (1 << zoomLevel) - 1;
  resource_ = TilePath(zoomLevel, x & last, y & last);
  CacheableGetTexture(onSuccess,
                      {.onFailure = IfNoPicture([onSuccess] { framework::Call(onSuccess, nullptr); }),
                       .parallel = Parallels::Immediate});
}

void PoiIcons::Request(OnTexture onSuccess) {
  Clear();
  baseUri_ = NetworkConfig::GetResourceEndpoint();
  resource_ = "poi/icons.png";
  CacheableGetTexture(onSuccess,
                      {.onFailure = IfNoPicture([onSuccess] { framework::Call(onSuccess, nullptr); }),
                       .parallel = Parallels::P0});
}

void SpotImage::Request(const std::string& pictureId, OnTexture onSuccess) {
  Clear();
  baseUri_ = NetworkConfig::GetResourceEndpoint();
  resource_ = "spots/" + engine::Escaped(pictureId) + ".jpg";
  CacheableGetTexture(onSuccess,
                      {.onFailure = IfMissing([onSuccess] { framework::Call(onSuccess, nullptr); }),
                       .parallel = Parallels::P0});
}

void WebImage::Request(const std::string& address, OnAddressedTexture onSuccess, OnDone onFailure) {
  Clear();
  if (!address.starts_with("http:") && !address.starts_with("https:")) return framework::Call(onFailure);
  baseUri_ = address;
  CacheableGetTexture(
      [address, onSuccess = std::move(onSuccess)](std::shared_ptr<engine::Texture> texture) {
        framework::Call(onSuccess, address, std::move(texture));
      },
      {.onFailure = IfMissing([onFailure] { framework::Call(onFailure); }),
       .parallel = Parallels::Immediate});
}

namespace {

class MasterPbf : public BaseRequest {
 public:
  explicit MasterPbf(const std::string& file)
      : BaseRequest(NetworkConfig::GetMasterPbfEndpoint(), "/" + file) {}

  void Download(std::function<void(std::string)> onSuccess) {
    CacheableGet(std::move(onSuccess), {.parallel = Parallels::P0});
  }
  void Forget() { DropDownload(url()); }
};

}  // namespace

// Reads a cached table directly. The connections start only one request a frame, so if all tables are on the
// disk, starting the game through them would take half a second longer.
void MasterDataSource::Fetch(const std::string& file, OnFinish onFinish, OnError) {
  if (auto kept = framework::FileCache::GetCache(NetworkConfig::GetMasterPbfEndpoint() + "/" + file)) {
    return onFinish(std::move(*kept));
  }
  std::make_shared<MasterPbf>(file)->Download(std::move(onFinish));
}

void MasterDataSource::Forget(const std::string& file) { MasterPbf(file).Forget(); }

}  // namespace network::services
