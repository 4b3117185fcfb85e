#pragma once

#include <functional>
#include <memory>
#include <string>

#include "network/services/resource.h"
#include "tiles/tile_data.h"

namespace network::services {

// Downloads a file of blocks through the file cache. Worker threads decode it, so that the frame doesn't
// wait.
class BlocksDownload : public ApiRequest {
 public:
  using Tile = std::shared_ptr<const tiles::TileData>;

 protected:
  BlocksDownload() : ApiRequest("") {}
  // `tileCoord` determines how far from the tile's centre blocks may lie. `onSuccess` gets null if there is
  // no such file.
  void Load(std::string resource, const glm::ivec3& tileCoord, std::function<void(Tile tile)> onSuccess);
};

// Downloads the shapes of the regions one level below a region. Their coordinates are relative to the first
// of the file's places.
class RegionShapes : public BlocksDownload {
 public:
  void Request(const std::string& regionId, std::function<void(Tile tile)> onSuccess);
};

}  // namespace network::services
