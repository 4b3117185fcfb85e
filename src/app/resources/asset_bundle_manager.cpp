#include "app/resources/asset_bundle_manager.h"

#include <fmt/format.h>
#include <spdlog/spdlog.h>

#include <algorithm>

#include "app/flow/scene_loader.h"
#include "engine/log/exceptions.h"
#include "engine/render/picture.h"
#include "framework/objects/call.h"

namespace app {

using framework::Connector;

// ---- Manifest

void AssetBundleManager::InitializeAssetBundle(std::string baseUrl, std::string assetBundleManifestName,
                                               framework::Headers headers, OnSuccess onSuccess,
                                               OnFailure onFailure) {
  baseUrl_ = std::move(baseUrl);
  if (!baseUrl_.ends_with('/')) baseUrl_ += '/';
  manifestName_ = std::move(assetBundleManifestName);
  headers_ = std::move(headers);
  onSuccess_ = std::move(onSuccess);
  onFailure_ = std::move(onFailure);
  Request(manifestName_, [this](const Bundle& bundle) { manifestBundle_ = bundle; });
}

void AssetBundleManager::FinalizeAssetBundle() {
  for (Connector& connector : connectors_) connector.Cancel();
  waiting_.clear();
  downloads_.clear();
  bundles_.clear();
  manifestBundle_ = nullptr;
  onSuccess_ = nullptr;
  onFailure_ = nullptr;
}

const AssetBundleManifest* AssetBundleManager::manifest() const {
  return isInitialized() ? &*manifestBundle_->manifest : nullptr;
}

bool AssetBundleManager::HasBundle(const std::string& assetBundleName) const {
  return isInitialized() && manifest()->bundles.ContainsKey(assetBundleName);
}

std::size_t AssetBundleManager::bundleCount() const {
  return isInitialized() ? manifest()->bundles.size() : 0;
}

bool AssetBundleManager::HasMore() const {
  return isInitialized() && std::ranges::any_of(manifest()->bundles, [this](const auto& bundle) {
           return !cache.Has(bundle.first);
         });
}

// Returns the preferred variant of a bundle. The names of its variants differ only after the first dot.
std::string AssetBundleManager::RemapVariantName(const std::string& assetBundleName) const {
  if (!isInitialized()) return assetBundleName;
  const auto& all = manifest()->variants;
  if (std::ranges::find(all, assetBundleName) == all.end()) return assetBundleName;
  const std::string base = assetBundleName.substr(0, assetBundleName.find('.') + 1);
  for (const std::string& variant : variants) {
    if (std::ranges::find(all, base + variant) != all.end()) return base + variant;
  }
  return assetBundleName;
}

std::vector<std::string> AssetBundleManager::WithDependencies(const std::string& assetBundleName) const {
  std::vector<std::string> names{RemapVariantName(assetBundleName)};
  if (HasBundle(names[0])) {
    for (const std::string& name : manifest()->bundles.at(names[0]).dependencies) {
      names.push_back(RemapVariantName(name));
    }
  }
  return names;
}

// ---- Requests

void AssetBundleManager::LoadAssetBundle(const std::string& assetBundleName) {
  for (const std::string& name : WithDependencies(assetBundleName)) Request(name, nullptr);
}

void AssetBundleManager::LoadAssetBundleAll() {
  if (!isInitialized()) return;
  for (const auto& [name, entry] : manifest()->bundles) LoadAssetBundle(name);
}

void AssetBundleManager::LoadLevelAsync(const std::string& assetBundleName, const std::string& levelName,
                                        bool isAdditive, std::function<void()> onFinish) {
  Use(assetBundleName, [=](const Bundle& bundle) {
    engine::Ref(SceneLoader::instance())->Load(levelName, isAdditive, [bundle, onFinish] {
      framework::Call(onFinish);
    });
  });
}

std::shared_ptr<engine::Texture> AssetBundleManager::PictureOf(const AssetBundle& bundle) {
  const auto* bytes = reinterpret_cast<const std::uint8_t*>(bundle.picture.data());
  return engine::DecodePicture({bytes, bundle.picture.size()}, "the picture of a bundle");
}

// Calls back when the bundle and its dependencies are loaded. The pointer that the callback gets keeps all of
// them loaded.
void AssetBundleManager::Use(const std::string& assetBundleName, OnLoaded onLoaded) {
  const std::vector<std::string> names = WithDependencies(assetBundleName);
  struct Parts {
    std::vector<Bundle> bundles;
    std::size_t missing;
  };
  const auto parts = std::make_shared<Parts>(Parts{std::vector<Bundle>(names.size()), names.size()});
  for (std::size_t i = 0; i < names.size(); ++i) {
    Request(names[i], [parts, i, onLoaded](const Bundle& bundle) {
      parts->bundles[i] = bundle;
      if (--parts->missing == 0) onLoaded({parts, parts->bundles[0].get()});
    });
  }
}

void AssetBundleManager::Request(const std::string& assetBundleName, OnLoaded onLoaded) {
  if (const Bundle loaded = bundles_[assetBundleName].lock()) {
    return framework::Call(onLoaded, loaded);
  }
  Loading& loading = downloads_[assetBundleName];
  if (loading == nullptr) {
    const std::string hash = HasBundle(assetBundleName) ? manifest()->bundles.at(assetBundleName).hash : "";
    loading = std::make_shared<LoadingInfo>(LoadingInfo{assetBundleName, hash, {}});
    waiting_.push_back(loading);
  }
  if (onLoaded) loading->users.push_back(std::move(onLoaded));
}

// ---- Downloads

void AssetBundleManager::OnUpdate() {
  for (Connector& connector : connectors_) {
    if (!connector.Update()) StartNext(connector);
  }
}

// Starts the next download. Bundles on the disk are read in the same call: with one in each frame, a start
// with a full cache would take seconds.
void AssetBundleManager::StartNext(Connector& connector) {
  while (!waiting_.empty() && !connector.connecting()) {
    const Loading loading = waiting_.front();
    waiting_.pop_front();
    if (FromCache(loading)) continue;
    Connector::Request request;
    constexpr float kSeconds = 30;
    request.url = baseUrl_ + loading->name;
    request.headers = headers_;
    request.cached = loading->hash.empty();  // the manifest has no hash, but its URL changes with its version
    request.timeout = kSeconds;
    connector.Start(
        std::move(request), [this, loading](Connector* c) { Receive(loading, *c); },
        [this, loading](Connector* c) {
          Fail(loading, *c, loading->name == manifestName_ ? 1 : 2, c->errorText());
        });
  }
}

bool AssetBundleManager::FromCache(const Loading& loading) {
  const auto file = cache.Read(loading->name, loading->hash);
  return file && engine::Try("bundle", [&] { Finish(loading, AssetBundle::Read(*file)); });
}

void AssetBundleManager::Receive(const Loading& loading, Connector& connector) {
  if (connector.isHttpError()) return Fail(loading, connector, 3, connector.errorText());
  const std::string& file = connector.body();
  AssetBundle bundle;
  try {
    if (!loading->hash.empty() && AssetBundle::HashOf(file) != loading->hash) {
      throw std::runtime_error("it has another hash");
    }
    bundle = AssetBundle::Read(file);
    if (loading->name == manifestName_ && !bundle.manifest) throw std::runtime_error("it is no manifest");
  } catch (const std::exception& e) {
    return Fail(loading, connector, 4, fmt::format("the downloaded bundle is missing: {}", e.what()));
  }
  if (!loading->hash.empty()) cache.Write(loading->name, file);
  Finish(loading, std::move(bundle));
}

void AssetBundleManager::Finish(const Loading& loading, AssetBundle read) {
  downloads_.erase(loading->name);
  const auto bundle = std::make_shared<const AssetBundle>(std::move(read));
  bundles_[loading->name] = bundle;
  for (const OnLoaded& user : std::exchange(loading->users, {}))
    engine::Try(loading->name, [&] { user(bundle); });
  engine::Try(loading->name, [&] { framework::Call(OnSuccess(onSuccess_), loading->name); });
}

void AssetBundleManager::Fail(const Loading& loading, Connector& connector, int place,
                              const std::string& error) {
  const std::string url = connector.url();
  const std::runtime_error failure(fmt::format("[AssetBundleManager{}] url{}/responseCode: {}/error: {}",
                                               place, url, connector.status(), error));
  spdlog::warn("{}", failure.what());
  connector.RejectCachedFile();
  cache.Remove(loading->name);
  framework::Call(OnFailure(onFailure_), url, failure,
                  framework::WhileAlive(*this, [this, waiting = std::weak_ptr(loading)] {
                    if (const Loading again = waiting.lock()) waiting_.push_back(again);
                  }));
}

}  // namespace app
