#pragma once

namespace network {

// Sets up the partitions of the game's file cache. The address of the service decides to which partition a
// file belongs.
struct FileCacheSettings {
  static void Apply();
};

}  // namespace network
