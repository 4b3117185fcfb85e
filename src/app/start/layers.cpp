#include "app/start/start.h"
#include "engine/services/services.h"
#include "field/blocks/block_materials.h"
#include "framework/cache/file_cache.h"
#include "framework/cache/file_cache_settings.h"
#include "framework/http/client.h"
#include "framework/http/curl_plugin.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/services/game_hooks.h"
#include "state/city/game_work_city_game.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"

namespace App {

using Network::NetworkConfig;

void ConnectLayers(const Options& options) {
  NetworkConfig::metaEndpointPrefix = options.server;
  Fwk::Network::Mhttp::Client::Use(std::make_unique<Fwk::Network::Mhttp::CurlPlugin>());
  Fwk::Core::FileCache::SetLocation({engine::Services::Current().folders.cache});
  Fwk::Core::FileCacheSettings::Apply([endpoints = Fwk::Core::CacheEndpoints()]() mutable -> const auto& {
    return endpoints = {NetworkConfig::GetMasterPbfEndpoint(), NetworkConfig::GetAssetBundleEndpoint(),
                        NetworkConfig::GetBlocksEndpoint(),    NetworkConfig::GetMapsJpEndpoint(),
                        NetworkConfig::GetResourceEndpoint(),  NetworkConfig::GetEapiEndpoint()};
  });
  Network::hooks.emitEvent = Work::GameWorkUpdater::EmitEvent;
  Field::Maps::GameWorkCityGame::Connect();
}

}  // namespace App
