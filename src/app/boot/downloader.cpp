#include "app/boot/downloader.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include "app/boot/app_manager.h"
#include "app/boot/await.h"
#include "app/resources/asset_bundle_manager.h"
#include "app/sound/sound_manager.h"
#include "framework/cache/file_cache.h"
#include "framework/clock/time_manager.h"
#include "framework/objects/call.h"
#include "masterdata/store/database.h"
#include "network/request/hooks.h"
#include "network/request/network_config.h"
#include "network/request/request_header.h"

namespace app {

using engine::Steps;
using engine::Until;
using network::NetworkWindow;

namespace {

constexpr int kAssetBundleError = 1006;

void ShowRetry(const std::string& url, int status, const std::string& message, std::function<void()> retry) {
  network::ErrorInfo error(url, network::Method::Get, status);
  error.message = message;
  NetworkWindow::instance()->Entry(error, NetworkWindow::Type::Retry, std::move(retry));
}

}  // namespace

Steps Downloader::Create() {
  assetBundles_ = sound_ = {};
  totalCount_ = 0;
  SoundManager::instance().Initialize(tables_, "project.json", {"CueSheet_System"});
  tables_.LoadLocal();
  co_await engine::NextFrame{};
}

Steps Downloader::WaitCache() {
  if (!std::exchange(AppManager::instance()->clearCache, false)) co_return;
  framework::FileCache::ClearCacheAll();
  AssetBundleManager::instance()->cache.Clear();
  co_await Await([](auto done) { SoundManager::instance().ClearCache(done); });
}

// Loads the list of bundles. Also sets what happens when a bundle can't be downloaded: during the start, the
// player is asked whether to retry; later, the game retries in the background.
void Downloader::LoadFirst() {
  constexpr float kPause = 10;  // seconds between two attempts
  AssetBundleManager::instance()->InitializeAssetBundle(
      network::NetworkConfig::GetAssetBundleEndpoint(), "AssetBundles",
      network::RequestHeader::CreateCommonHeader(""),
      [this](const std::string& url) {
        if (++assetBundles_.loaded == 1) spdlog::info("first bundle: {}", url);
      },
      [this](const std::string& url, const std::exception& e, std::function<void()> retry) {
        if (assetBundles_.loaded == 0) spdlog::info("first bundle: {} isn't there: {}", url, e.what());
        if (!AppManager::instance()->enableGame) return;
        if (IsDataLoaded()) return (void)Run(framework::CallAfterSeconds(kPause, std::move(retry)));
        ShowRetry(url, kAssetBundleError, network::ClientText("ERROR_GET_11003"), std::move(retry));
      });
}

bool Downloader::IsFirstLoaded() const {
  return AssetBundleManager::instance()->isInitialized() && tables_.readyLocal();
}

void Downloader::StartLoadingData() {
  tables_.LoadMasterData();
  totalCount_ += tables_.requestCount();

  AssetBundleManager& bundles = *AssetBundleManager::instance();
  assetBundles_ = {};
  if (std::exchange(AppManager::instance()->loadAssetBundleAll, false)) bundles.LoadAssetBundleAll();
  assetBundles_.requested = static_cast<int>(bundles.waitingCount());
  totalCount_ += assetBundles_.requested;

  sound_ = {1, 0};
  ++totalCount_;
  SoundManager::instance().Install(
      versions_.soundVersion, framework::WhileAlive(*this, [this] {
        for (const char* sheet : {"CueSheet_Common", "CueSheet_Battle", "CueSheet_Field"}) {
          SoundManager::instance().LoadCueSheet(sheet);
        }
        sound_.loaded = 1;
      }));
}

bool Downloader::IsDataLoaded() const {
  return tables_.ready() && assetBundles_.isWhole() && sound_.isWhole();
}

int Downloader::loadedCount() const { return tables_.loadedCount() + assetBundles_.loaded + sound_.loaded; }

// Tells the player which table can't be read, and offers to try again.
void Downloader::OnUpdate() {
  if (tables_.failures().empty() || showsFailure_) return;
  showsFailure_ = true;
  const auto& failure = tables_.failures().front();
  // The tables among the game's own files load first. Until all of them are ready, a failure means a broken
  // file rather than a failed download.
  const char* text = tables_.readyLocal() ? "ERROR_GET" : "ERROR_GAME_FILE";
  ShowRetry(failure.table, failure.code, fmt::format("{}\n{}", network::ClientText(text), failure.table),
            framework::WhileAlive(*this, [this] {
              showsFailure_ = false;
              tables_.Retry();
            }));
}

void Downloader::Destroy() {
  if (auto* bundles = AssetBundleManager::instance()) bundles->FinalizeAssetBundle();
  tables_.Unload();
  SoundManager::instance().Release();
  assetBundles_ = sound_ = {};
  totalCount_ = 0;
  showsFailure_ = false;
}

}  // namespace app
