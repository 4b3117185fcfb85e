#pragma once

#include <functional>
#include <string>

namespace framework {

// The endpoints of the current server version, by which a downloaded URL finds its cache partition.
struct CacheEndpoints {
  std::string masterData, assetBundle, geoblocks, maps, resource, eApi;
};

// The game's partition table of the file cache.
class FileCacheSettings {
 public:
  // The endpoints are asked for whenever a URL is matched.
  static void Apply(std::function<const CacheEndpoints&()> endpoints);
};

}  // namespace framework
