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
  m_AssetBundles = m_Sound = {};
  m_TotalCount = 0;
  SoundManager::instance().Initialize(m_Tables, "project.json", {"CueSheet_System"});
  m_Tables.LoadLocal();
  co_await engine::NextFrame{};
}

Steps Downloader::WaitCache() {
  if (!std::exchange(AppManager::instance()->clearCache, false)) co_return;
  framework::FileCache::ClearCacheAll();
  AssetBundleManager::instance()->cache.Clear();
  co_await Await([](auto done) { SoundManager::instance().ClearCache(done); });
}

// What the start needs is asked about. A picture that a screen shows later comes when it can.
void Downloader::LoadFirst() {
  constexpr float kPause = 10;  // seconds
  AssetBundleManager::instance()->InitializeAssetBundle(
      network::NetworkConfig::GetAssetBundleEndpoint(), "AssetBundles",
      network::RequestHeader::CreateCommonHeader(""),
      [this](const std::string& url) {
        if (++m_AssetBundles.loaded == 1) spdlog::info("first bundle: {}", url);
      },
      [this](const std::string& url, const std::exception& e, std::function<void()> retry) {
        if (m_AssetBundles.loaded == 0) spdlog::info("first bundle: {} isn't there: {}", url, e.what());
        if (!AppManager::instance()->enableGame) return;
        if (IsLoadDataEnd()) return (void)Run(framework::CallAfterSeconds(kPause, std::move(retry)));
        ShowRetry(url, kAssetBundleError, network::ClientText("ERROR_GET_11003"), std::move(retry));
      });
}

bool Downloader::IsLoadFirstEnd() const {
  return AssetBundleManager::instance()->isInitialized() && m_Tables.readyLocal();
}

void Downloader::LoadDataStart() {
  m_Tables.LoadMasterData();
  m_TotalCount += m_Tables.requestCount();

  AssetBundleManager& bundles = *AssetBundleManager::instance();
  m_AssetBundles = {};
  if (std::exchange(AppManager::instance()->loadAssetBundleAll, false)) bundles.LoadAssetBundleAll();
  m_AssetBundles.requested = static_cast<int>(bundles.LoadRequestNum());
  m_TotalCount += m_AssetBundles.requested;

  m_Sound = {1, 0};
  ++m_TotalCount;
  SoundManager::instance().Install(
      m_Versions.soundVersion, framework::WhileAlive(*this, [this] {
        for (const char* sheet : {"CueSheet_Common", "CueSheet_Battle", "CueSheet_Field"}) {
          SoundManager::instance().LoadCueSheet(sheet);
        }
        m_Sound.loaded = 1;
      }));
}

bool Downloader::IsLoadDataEnd() const {
  return m_Tables.ready() && m_AssetBundles.isWhole() && m_Sound.isWhole();
}

int Downloader::loadedCount() const {
  return m_Tables.loadedCount() + m_AssetBundles.loaded + m_Sound.loaded;
}

// A table that can't be read is named to the player, with a way to try again.
void Downloader::OnUpdate() {
  if (m_Tables.failures().empty() || m_ShowsFailure) return;
  m_ShowsFailure = true;
  const auto& failure = m_Tables.failures().front();
  const char* text = m_Tables.readyLocal() ? "ERROR_GET" : "ERROR_GAME_FILE";  // its own tables come first
  ShowRetry(failure.table, failure.code, fmt::format("{}\n{}", network::ClientText(text), failure.table),
            framework::WhileAlive(*this, [this] {
              m_ShowsFailure = false;
              m_Tables.Retry();
            }));
}

void Downloader::Destroy() {
  if (auto* bundles = AssetBundleManager::instance()) bundles->FinalizeAssetBundle();
  m_Tables.Unload();
  SoundManager::instance().Release();
  m_AssetBundles = m_Sound = {};
  m_TotalCount = 0;
  m_ShowsFailure = false;
}

}  // namespace app
