#pragma once

namespace network {

// The game's partitions of the file cache. A file that was downloaded finds its own by the endpoints of the
// moment.
struct FileCacheSettings {
  static void Apply();
};

}  // namespace network
