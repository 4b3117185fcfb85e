#include "app/resources/texture_loader.h"

#include "app/resources/resource.h"
#include "engine/log/exceptions.h"

namespace app {

std::string TextureLoader::GetFullPath(std::string_view textureName, TextureKind kind) {
  static constexpr const char* kFolders[] = {
      "Icons/Characters/",    "Icons/Color/",        "Icons/Face/",
      "Icons/ItemImages/",    "Icons/Items/",        "Icons/QuestRewards/",
      "Icons/Skins/",         "Icons/Achievements/", "Shop/",
      "Icons/MonsterImages/", "Icons/Appeals/",      "Icons/Spot/",
      "Icons/Block/",         "EventBanner/"};
  if (textureName.empty()) return "";
  return std::string("Textures/") + kFolders[static_cast<int>(kind)] + std::string(textureName);
}

bool TextureLoader::Load(const std::string& path, OnLoaded onLoaded, bool dependsOnSequence) {
  if (path.empty()) return false;
  auto& entry = textures_[path];
  const bool isNew = entry == nullptr;
  if (isNew) entry = std::make_shared<TextureResource>();
  const auto resource = entry;
  ++(dependsOnSequence ? resource->dependents : resource->residents);
  if (resource->isLoaded) {
    framework::Call(onLoaded, path, resource->texture);
    return true;
  }
  resource->waiting.push_back(std::move(onLoaded));
  if (!isNew) return true;
  // The callback holds a weak pointer, so that the texture can be dropped while it is loading.
  Resource::Load<engine::Texture>(path, [path, waiting = std::weak_ptr(resource)](Texture texture) {
    const auto loaded = waiting.lock();
    if (loaded == nullptr) return;
    loaded->texture = std::move(texture);
    loaded->isLoaded = true;
    for (const OnLoaded& user : std::exchange(loaded->waiting, {})) {
      engine::Try(path, [&] { framework::Call(user, path, loaded->texture); });
    }
  });
  return true;
}

void TextureLoader::Unload(std::string& path) {
  const auto found = textures_.find(std::exchange(path, ""));
  if (found == textures_.end() || found->second->residents <= 0) return;
  --found->second->residents;
  if (found->second->isUnwanted()) textures_.erase(found);
}

void TextureLoader::UnloadAllDependsOnSequence() {
  std::erase_if(textures_, [](const auto& entry) {
    entry.second->dependents = 0;
    return entry.second->isUnwanted();
  });
}

}  // namespace app
