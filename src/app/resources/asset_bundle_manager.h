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

// Downloads asset bundles, four at a time, and keeps each loaded while something from it is in use. A bundle
// is read from the disk if the manifest lists the same hash. One object of the first scene owns the manager.
class AssetBundleManager : public framework::SingletonBehaviour<AssetBundleManager> {
 public:
  static constexpr std::size_t kMostAtOnce = 4;

  using OnSuccess = std::function<void(const std::string& assetBundleName)>;
  // A download is repeated only through `retry`, which does nothing after FinalizeAssetBundle.
  using OnFailure =
      std::function<void(const std::string& url, const std::exception& error, std::function<void()> retry)>;

  BundleCache cache;
  std::vector<std::string> variants;  // preferred variants come first

  // Downloads the manifest. For each file, one of the callbacks reports whether its download succeeded.
  void InitializeAssetBundle(std::string baseUrl, std::string assetBundleManifestName,
                             framework::Headers headers, OnSuccess onSuccess, OnFailure onFailure);
  // Resets the manager and drops all downloads without calling back. Resources in use stay loaded.
  void FinalizeAssetBundle();
  bool isInitialized() const { return manifestBundle_ != nullptr; }

  // Downloads to the disk without loading anything.
  void LoadAssetBundle(const std::string& assetBundleName);
  void LoadAssetBundleAll();

  // Loads an asset; null if the bundle doesn't have it.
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
  // Loads a scene and releases its bundle afterwards.
  void LoadLevelAsync(const std::string& assetBundleName, const std::string& levelName, bool isAdditive,
                      std::function<void()> onFinish);

  bool HasBundle(const std::string& assetBundleName) const;
  std::size_t waitingCount() const { return waiting_.size(); }  // downloads that haven't started
  std::size_t bundleCount() const;
  bool HasMore() const;  // whether the server has bundles that aren't on the disk

  void OnUpdate() override;

 private:
  using Bundle = std::shared_ptr<const AssetBundle>;
  using OnLoaded = std::function<void(const Bundle&)>;
  // A download that is shared by everything that waits for it. Without users, the bundle is only stored on
  // the disk.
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
