#pragma once

#include <functional>
#include <memory>
#include <string>

#include "masterdata/store/table_source.h"
#include "network/services/blocks_download.h"

// Downloads that stay in the file cache: tiles, pictures, master data.
namespace network::services {

using OnTexture = std::function<void(std::shared_ptr<engine::Texture> texture)>;

// Removes a download from the file cache, so that the next request loads it again.
void DropDownload(const std::string& url);

// Downloads a tile of blocks.
class GeomapBlock : public BlocksDownload {
 public:
  // `onSuccess` gets null if the map has no such tile.
  void Request(int zoomLevel, int x, int y, std::function<void(Tile tile)> onSuccess);
};

// Downloads a drawn tile of the map, which lies under the blocks.
class RasterImage : public ApiRequest {
 public:
  RasterImage() : ApiRequest("") {}
  // x and y wrap around. `onSuccess` gets null if there is no picture.
  void Request(int zoomLevel, int x, int y, OnTexture onSuccess);
};

class SpotImage : public BaseRequest {
 public:
  SpotImage() : BaseRequest("") {}
  // `onSuccess` gets null if there is no picture.
  void Request(const std::string& pictureId, OnTexture onSuccess);
};

// Downloads the icons of points of interest, side by side in one picture.
class PoiIcons : public BaseRequest {
 public:
  PoiIcons() : BaseRequest("") {}
  // `onSuccess` gets null if there is no picture.
  void Request(OnTexture onSuccess);
};

// Downloads a picture whose web address stands in a text.
class WebImage : public ApiRequest {
 public:
  using OnAddressedTexture =
      std::function<void(const std::string& address, std::shared_ptr<engine::Texture> texture)>;

  WebImage() : ApiRequest("") {}
  // Calls `onFailure` if there is no picture, or if the address isn't a web address.
  void Request(const std::string& address, OnAddressedTexture onSuccess, OnDone onFailure = nullptr);
};

// Downloads the live tables of the master data. A table is requested until it arrives, so onError is never
// called. If the table is in the file cache, onFinish runs within the call.
class MasterDataSource : public masterdata::TableSource {
 public:
  void Fetch(const std::string& file, OnFinish onFinish, OnError onError) override;
  void Forget(const std::string& file) override;
};

}  // namespace network::services
