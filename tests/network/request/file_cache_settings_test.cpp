/*
 * Checks how an address is assigned to a cache partition, read here as the name of the folder that
 * holds the path FileCache returns. The endpoints are looked up when a path is asked for: Apply
 * runs once, before they are known, and the later SetEnvironment still changes the result.
 */
#include "network/request/file_cache_settings.h"

#include <gtest/gtest.h>

#include "framework/cache/file_cache.h"
#include "network/request/network_config.h"
#include "tests/engine/services/temp_folder.h"

namespace {

using framework::FileCache;

TEST(FileCacheSettings, AUrlFindsItsPartitionByTheEndpointsOfTheMoment) {
  const engine::TempFolder directory;
  FileCache::SetLocation({directory.path});
  network::MetaData meta;
  meta.curr.emplace().android = 374;
  network::NetworkConfig::SetEnvironment(meta, 374);
  network::FileCacheSettings::Apply();
  const auto partition = [](const std::string& url) {
    return FileCache::GetCacheFilePath(url).parent_path().filename().string();
  };
  // All endpoints are still empty. An empty one must not count as the beginning of every address.
  EXPECT_EQ(partition("https://data/master/Item.pbf"), "rescue");

  meta.masterDataEndpoint = "https://data/master";
  meta.bundleEndpoint = "https://data/bundles";
  meta.geoblocksEndpoint = "https://tiles/blocks";
  meta.mapsEndpoint = "https://tiles/maps";
  meta.resourceEndpoint = "https://images";
  meta.eApiEndpoint = "https://api/v1";
  network::NetworkConfig::SetEnvironment(meta, 374);
  // Blocks and maps share one partition. Below the API endpoint, my/tiles has its own, while
  // my/notes falls to "rescue".
  const std::pair<const char*, const char*> cases[] = {
      {"https://data/master/Item.pbf", "master"}, {"https://data/bundles/AssetBundles", "assets"},
      {"https://tiles/blocks/15/1/2", "map"},     {"https://tiles/maps/15/1/2", "map"},
      {"https://images/spots/1.jpg", "spot"},     {"https://api/v1/my/tiles/15/1/2", "myTiles"},
      {"https://api/v1/my/notes", "rescue"},      {"https://elsewhere/1.jpg", "rescue"},
  };
  for (const auto& [url, id] : cases) EXPECT_EQ(partition(url), id) << url;
  FileCache::Finalize();
}

}  // namespace
