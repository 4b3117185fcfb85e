#pragma once

#include <string>

#include "app/resources/asset_bundle_manager.h"
#include "app/resources/resource_loader.h"
#include "framework/objects/call.h"

namespace app {

// Loads any resource of the game: templates, textures, data. The callback gets a pointer that keeps the
// resource and its bundle loaded until its last copy is destroyed; null stands for a missing resource.
class Resource {
 public:
  template <class T>
  using OnFinish = ResourceLoader::OnFinish<T>;

  // Looks for a bundle named like the path, then for one named like its folder, and then among the built-in
  // resources. Calls back immediately if the resource is loaded already.
  template <class T>
  static void Load(const std::string& filepath, OnFinish<T> onFinish) {
    const Place place = Find(filepath);
    if (place.bundle.empty()) {
      engine::Ref<ResourceLoader>(ResourceLoader::instance())->Load<T>(filepath, std::move(onFinish));
    } else {
      AssetBundleManager::instance()->LoadAssetAsync<T>(place.bundle, place.asset, std::move(onFinish));
    }
  }

  // Loads a resource for an owner, and doesn't call back if the owner has been destroyed.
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
