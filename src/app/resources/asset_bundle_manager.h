#pragma once

#include <array>
#include <deque>
#include <exception>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/resources/asset_bundle.h"
#include "app/resources/bundle_cache.h"
#include "app/resources/resource_loader.h"
#include "engine/render/texture.h"
#include "framework/connection/connector.h"
#include "framework/objects/singleton.h"

namespace app {

// Downloads asset bundles, four at a time, and keeps each loaded as long as something from it is in use.
// Bundles that the manifest lists come from the disk while their hash is the same. One object of the first
// scene owns it.
class AssetBundleManager : public framework::SingletonBehaviour<AssetBundleManager> {
 public:
  static constexpr std::size_t kMostAtOnce = 4;

  using OnSuccess = std::function<void(const std::string& assetBundleName)>;
  // Nothing is tried again but through `retry`, which does nothing once the manager has been finalised.
  using OnFailure =
      std::function<void(const std::string& url, const std::exception& error, std::function<void()> retry)>;

  BundleCache cache;
  std::vector<std::string> variants;  // the most preferred one first

  // Fetches the manifest. Both callbacks serve all bundles from here on.
  void InitializeAssetBundle(std::string baseUrl, std::string assetBundleManifestName,
                             framework::Headers headers, OnSuccess onSuccess, OnFailure onFailure);
  // Back to the start: what is loading is dropped without a word. Resources in use stay whole.
  void FinalizeAssetBundle();
  bool isInitialized() const { return manifestBundle_ != nullptr; }

  // Only onto the disk.
  void LoadAssetBundle(const std::string& assetBundleName);
  void LoadAssetBundleAll();

  // Null for an asset that the bundle doesn't have.
  template <class T>
  void LoadAssetAsync(const std::string& assetBundleName, const std::string& assetName,
                      ResourceLoader::OnFinish<T> onFinish) {
    Use(assetBundleName, [assetName, onFinish = std::move(onFinish)](const Bundle& bundle) {
      if constexpr (std::is_same_v<T, engine::Texture>) {
        if (!bundle->picture.empty()) return onFinish(PictureOf(*bundle));
      }
      const std::string* path = bundle->Find(assetName);
      if (path == nullptr) return onFinish(nullptr);
      engine::Ref<ResourceLoader>(ResourceLoader::instance())
          ->Load<T>(*path, [bundle, onFinish](const std::shared_ptr<T>& asset) {
            if (asset == nullptr) return onFinish(nullptr);
            const auto held = std::make_shared<std::pair<std::shared_ptr<T>, Bundle>>(asset, bundle);
            onFinish({held, asset.get()});
          });
    });
  }
  // A scene; the bundle is given back when it is there.
  void LoadLevelAsync(const std::string& assetBundleName, const std::string& levelName, bool isAdditive,
                      std::function<void()> onFinish);

  bool HasBundle(const std::string& assetBundleName) const;
  std::size_t waitingCount() const { return waiting_.size(); }  // not yet started
  std::size_t bundleCount() const;
  bool HasMore() const;  // the server, than lies on the disk

  void OnUpdate() override;

 private:
  using Bundle = std::shared_ptr<const AssetBundle>;
  using OnLoaded = std::function<void(const Bundle&)>;
  // One download, for all who wait for it. Without users the bundle only goes onto the disk.
  struct LoadingInfo {
    std::string name, hash;
    std::vector<OnLoaded> users;
  };
  using Loading = std::shared_ptr<LoadingInfo>;

  static std::shared_ptr<engine::Texture> PictureOf(const AssetBundle& bundle);
  const AssetBundleManifest* manifest() const;
  std::string RemapVariantName(const std::string& assetBundleName) const;
  std::vector<std::string> WithDependencies(const std::string& assetBundleName) const;
  void Use(const std::string& assetBundleName, OnLoaded onLoaded);
  void Request(const std::string& assetBundleName, OnLoaded onLoaded);
  void StartNext(framework::Connector& connector);
  bool FromCache(const Loading& loading);
  void Receive(const Loading& loading, framework::Connector& connector);
  void Finish(const Loading& loading, AssetBundle bundle);
  void Fail(const Loading& loading, framework::Connector& connector, int place, const std::string& error);

  std::string baseUrl_, manifestName_;
  framework::Headers headers_;
  OnSuccess onSuccess_;
  OnFailure onFailure_;
  Bundle manifestBundle_;
  std::array<framework::Connector, kMostAtOnce> connectors_;
  std::deque<Loading> waiting_;
  std::map<std::string, Loading> downloads_;
  std::map<std::string, std::weak_ptr<const AssetBundle>> bundles_;
};

}  // namespace app
