#pragma once

#include <functional>
#include <memory>
#include <string>

#include "masterdata/store/table_source.h"
#include "network/services/blocks_download.h"

// What the game downloads and keeps in the file cache: tiles, pictures, master data.
namespace network::services {

using OnTexture = std::function<void(std::shared_ptr<engine::Texture> texture)>;

// Makes the next request for the URL load it anew.
void DropDownload(const std::string& url);

// A tile of blocks.
class GeomapBlock : public BlocksDownload {
 public:
  // None where the map has no such tile.
  void Request(int zoomLevel, int x, int y, std::function<void(Tile tile)> onSuccess);
};

// A drawn tile of the map under the blocks.
class RasterImage : public ApiRequest {
 public:
  RasterImage() : ApiRequest("") {}
  // x and y wrap around. None where there is no picture.
  void Request(int zoomLevel, int x, int y, OnTexture onSuccess);
};

class SpotImage : public BaseRequest {
 public:
  SpotImage() : BaseRequest("") {}
  // None where there is no picture.
  void Request(const std::string& pictureId, OnTexture onSuccess);
};

// The pictures of points of interest, side by side.
class PoiIcons : public BaseRequest {
 public:
  PoiIcons() : BaseRequest("") {}
  // None where there is no picture.
  void Request(OnTexture onSuccess);
};

// A picture that a text names by its address.
class WebImage : public ApiRequest {
 public:
  using OnAddressedTexture =
      std::function<void(const std::string& address, std::shared_ptr<engine::Texture> texture)>;

  WebImage() : ApiRequest("") {}
  // Fails where there is no picture, also for an address that isn't one of the web.
  void Request(const std::string& address, OnAddressedTexture onSuccess, OnDone onFailure = nullptr);
};

// The live tables of the master data. A table that can't be had is asked for again until the player has it:
// onError is never called. A table that is on the disk comes within the call.
class MasterDataSource : public masterdata::TableSource {
 public:
  void Fetch(const std::string& file, OnFinish onFinish, OnError onError) override;
  void Forget(const std::string& file) override;
};

}  // namespace network::services
