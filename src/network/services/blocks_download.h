#pragma once

#include <functional>
#include <memory>
#include <string>

#include "network/services/resource.h"
#include "tiles/tile_data.h"

namespace network::services {

// A file of blocks, kept in the file cache. Workers decode it, so that the frame doesn't wait.
class BlocksDownload : public ApiRequest {
 public:
  using Tile = std::shared_ptr<const tiles::TileData>;

 protected:
  BlocksDownload() : ApiRequest("") {}
  // The coordinate tells how far from the tile's middle blocks may lie. None where there is no such file.
  void Load(std::string resource, const glm::ivec3& tileCoord, std::function<void(Tile tile)> onSuccess);
};

// The shapes of the next smaller regions in one, and the place around which they lie.
class RegionShapes : public BlocksDownload {
 public:
  void Request(const std::string& regionId, std::function<void(Tile tile)> onSuccess);
};

}  // namespace network::services
