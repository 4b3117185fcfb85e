/*
 * Checks how SetEnvironment chooses among the prev, curr and next lines by build number, and how
 * addresses are formed from the chosen line. The choice is static state that the getters read, so
 * each test sets its own environment first.
 */
#include "network/request/network_config.h"

#include <gmock/gmock.h>

namespace {

using network::MetaData;
using network::NetworkConfig;

MetaData Meta() {
  MetaData meta;
  meta.endpointPrefix = "http://all/";
  meta.eApiEndpoint = "api/$platform/v$version";
  meta.masterDataEndpoint = "master";
  meta.prev.emplace().android = 360;
  meta.curr.emplace().android = 374;
  meta.next.emplace().android = 380;
  meta.prev->game = 1;
  meta.curr->game = 2;
  meta.next->game = 3;
  meta.curr->resource = 5;
  return meta;
}

TEST(NetworkConfig, TakesTheLineOfTheBuild) {
  // Only an exact match takes curr: 374 gives game 2, while 377 lies above it but below next and
  // falls back to prev, game 1. From 380 on, next applies.
  for (const auto& [build, game] : {std::pair{374, 2}, {390, 3}, {380, 3}, {377, 1}, {360, 1}}) {
    EXPECT_EQ(NetworkConfig::SetEnvironment(Meta(), build).game, game) << build;
    EXPECT_EQ(NetworkConfig::GetEapiEndpoint(), "http://all/api/android/v" + std::to_string(game));
  }
  // 359 is below prev's 360, so no line fits. The environment of build 360 stays.
  EXPECT_THROW(NetworkConfig::SetEnvironment(Meta(), 359), std::runtime_error);
  EXPECT_EQ(NetworkConfig::GetEapiEndpoint(), "http://all/api/android/v1") << "nothing changes";

  MetaData meta = Meta();
  // The build has now passed next as well, but the exact match with curr goes first.
  meta.next->android = 370;
  EXPECT_EQ(NetworkConfig::SetEnvironment(meta, 374).game, 2);
  EXPECT_EQ(NetworkConfig::GetResourceEndpoint(), "http://all/resource/5") << "where the file has none";
}

TEST(NetworkConfig, ALineMayHaveItsOwnEndpoints) {
  MetaData meta = Meta();
  meta.curr->endpointPrefix = "http://own/";
  meta.curr->eApiEndpoint = "game$version";
  NetworkConfig::SetEnvironment(meta, 374);
  EXPECT_EQ(NetworkConfig::GetEapiEndpoint(), "http://own/game2");
  // The common "master" isn't appended to the line's own prefix.
  EXPECT_EQ(NetworkConfig::GetMasterPbfEndpoint(), "http://own/");
}

TEST(NetworkConfig, NoAddressMayBeMissing) {
  MetaData whole = Meta();
  whole.bundleEndpoint = whole.geoblocksEndpoint = whole.soundDataEndpoint = whole.mapsEndpoint = "there";
  NetworkConfig::SetEnvironment(whole, 374);
  EXPECT_NO_THROW(NetworkConfig::RequireAddresses());
  for (const auto part : {&MetaData::endpointPrefix, &MetaData::eApiEndpoint, &MetaData::bundleEndpoint}) {
    MetaData meta = whole;
    (meta.*part).clear();
    NetworkConfig::SetEnvironment(meta, 374);
    EXPECT_THROW(NetworkConfig::RequireAddresses(), std::runtime_error);
  }
}

}  // namespace
