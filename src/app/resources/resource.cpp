#include "app/resources/resource.h"

namespace app {

Resource::Place Resource::Find(const std::string& filepath) {
  const AssetBundleManager* bundles = AssetBundleManager::instance();
  if (bundles == nullptr) return {};
  const std::string asset(AssetNameOf(filepath));
  for (const std::string& name : {ToLower(filepath), ToLower(FolderOf(filepath))}) {
    if (bundles->HasBundle(name)) return {name, asset};
  }
  return {};
}

}  // namespace app
