#include "app/flow/back_key.h"
#include "app/sound/cri_sound_manager.h"
#include "app/start/start.h"
#include "engine/services/services.h"
#include "field/blocks/block_effects.h"
#include "field/loading/map_manager.h"
#include "framework/cache/file_cache.h"
#include "framework/cache/file_cache_settings.h"
#include "framework/device/vibrate.h"
#include "framework/http/client.h"
#include "framework/http/curl_plugin.h"
#include "framework/location/gps_manager.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/services/game_hooks.h"
#include "state/city/game_work_city_game.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/game/reading/hooks.h"
#include "ui/dialogs/network_dialogs.h"
#include "ui/dialogs/templates.h"
#include "ui/logs/ui_initializer.h"
#include "ui/roots/back_key.h"
#include "ui/text/localize_manager.h"
#include "ui/widgets/sound_setting.h"

namespace App {

using Fwk::Core::GPSManager;
using Fwk::Scene::BackKey;
using Network::NetworkConfig;

namespace {

void ConnectNetwork() {
  Fwk::Network::Mhttp::Client::Use(std::make_unique<Fwk::Network::Mhttp::CurlPlugin>());
  Fwk::Core::FileCache::SetLocation({engine::Services::Current().folders.cache});
  Fwk::Core::FileCacheSettings::Apply([endpoints = Fwk::Core::CacheEndpoints()]() mutable -> const auto& {
    return endpoints = {NetworkConfig::GetMasterPbfEndpoint(), NetworkConfig::GetAssetBundleEndpoint(),
                        NetworkConfig::GetBlocksEndpoint(),    NetworkConfig::GetMapsJpEndpoint(),
                        NetworkConfig::GetResourceEndpoint(),  NetworkConfig::GetEapiEndpoint()};
  });
  Network::hooks.emitEvent = Work::GameWorkUpdater::EmitEvent;
  Network::hooks.location = [] {
    Network::Hooks::Location location;
    if (const auto* gps = GPSManager::instance(); gps != nullptr && gps->location()) {
      location = {{{gps->location()->x, gps->location()->y}}, gps->time()};
    }
    return location;
  };
  Network::hooks.clientText = [](const std::string& id) {
    return UI::LocalizeManager::instance()->GetClientText(id);
  };
  Network::Service::gameHooks.reflectBadgeCount = [](const auto& badge) {
    if (auto* game = Work::GameWork::instance()) game->ReflectBadgeCount(badge);
  };
  Network::Service::gameHooks.serverText = [](int id) {
    return UI::LocalizeManager::instance()->GetServerText(id);
  };
  Network::Service::gameHooks.eventHistory = Work::GameWorkUpdater::EventHistory;
}

void ConnectInterface() {
  UI::backKey.lock = BackKey::Hold;
  UI::backKey.push = [](engine::Object& owner, bool irregular, std::function<void()> backward) {
    if (auto* key = BackKey::instance()) key->Push(&owner, std::move(backward), irregular);
  };
  UI::backKey.pop = [](engine::Object& owner, bool irregular) {
    if (auto* key = BackKey::instance()) key->Pop(&owner, irregular);
  };
  UI::AddDialogTemplates();
  UI::ConnectNetworkDialogs();
  UI::ConnectNoticeLogs();
}

void ConnectSound() {
  const auto play = [](std::string_view id) { CRISoundManager::instance().Play(id); };
  UI::SoundSetting::play = play;
  Field::Maps::BlockEffects::Current().playSound = play;
  Field::Maps::BlockEffects::Current().vibratePaint = Fwk::Core::Vibrate::VibratePaint;
}

}  // namespace

void ConnectLayers(const Options& options) {
  NetworkConfig::metaEndpointPrefix = options.server;
  ConnectNetwork();
  ConnectInterface();
  ConnectSound();
  Field::Maps::GameWorkCityGame::Connect();
  Field::Maps::MapManager::setJapanBoundary = [](const auto& box) {
    GPSManager::instance()->SetJapanBoundary(box.min, box.max);
  };
  Work::hooks.enableBackgroundLocation = [] {
    GPSManager::instance()->SetBackgroundEnabled(true, std::nullopt);
  };
}

}  // namespace App
