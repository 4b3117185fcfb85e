#pragma once

#include <string>

#include "app/resources/asset_bundle_manager.h"
#include "app/resources/resource_loader.h"
#include "framework/objects/call.h"

namespace app {

// The way to every resource of the game: templates, textures, data. What a callback gets is held by the
// pointer: the resource and its bundle are given back when the last copy goes. Null stands for a missing one.
class Resource {
 public:
  template <class T>
  using OnFinish = ResourceLoader::OnFinish<T>;

  // From the bundle that is named like the path, else from the one named like its folder, else from what is
  // built in. Calls back within the call where the resource is loaded already.
  template <class T>
  static void Load(const std::string& filepath, OnFinish<T> onFinish) {
    const Place place = Find(filepath);
    if (place.bundle.empty()) {
      engine::Ref<ResourceLoader>(ResourceLoader::instance())->Load<T>(filepath, std::move(onFinish));
    } else {
      AssetBundleManager::instance()->LoadAssetAsync<T>(place.bundle, place.asset, std::move(onFinish));
    }
  }

  // For an owner that may be gone by then: the answer goes with it.
  template <class T, class Owner>
  static void LoadFor(Owner& owner, const std::string& filepath, OnFinish<T> onFinish) {
    Load<T>(filepath, framework::WhileAlive(owner, std::move(onFinish)));
  }

 private:
  struct Place {
    std::string bundle, asset;
  };
  static Place Find(const std::string& filepath);
};

}  // namespace app
