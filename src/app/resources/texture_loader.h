#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/texture.h"
#include "framework/objects/singleton.h"

namespace app {

// Shares textures among all who show them, by path: icons, banners, logos. Once loaded, a texture stays until
// UnloadAll. One object of the first scene owns it.
class TextureLoader : public framework::SingletonBehaviour<TextureLoader> {
 public:
  enum class TextureKind {
    IconCharacters,
    IconColor,
    IconFace,
    IconItemImages,
    IconItems,
    IconQuestRewards,
    IconSkins,
    IconAchievements,
    IconShopBanner,
    IconMonsterImages,
    IconAppeals,
    IconSpotLogo,
    IconBlock,
    EventBanner,
  };
  using Texture = std::shared_ptr<engine::Texture>;
  using OnLoaded = std::function<void(const std::string& path, const Texture& texture)>;

  // Empty for an empty name.
  static std::string GetFullPath(std::string_view textureName, TextureKind kind);

  // Calls back within the call where the texture is there already; with null where there is none. A user that
  // depends on the screen is forgotten with it, unless the texture is there by then. False for an empty path.
  bool Load(const std::string& path, OnLoaded onLoaded, bool dependsOnSequence);
  // Lets go of a picture whose user doesn't depend on the screen. Empties the path.
  void Unload(std::string& path);
  void UnloadAllDependsOnSequence();
  void UnloadAll() { textures_.clear(); }
  void Release(const std::string& path) { textures_.erase(path); }

 private:
  struct TextureResource {
    int residents = 0, dependents = 0;  // users
    bool isLoaded = false;
    Texture texture;
    std::vector<OnLoaded> waiting;

    bool isUnwanted() const { return !isLoaded && residents <= 0 && dependents <= 0; }
  };
  std::map<std::string, std::shared_ptr<TextureResource>> textures_;
};

}  // namespace app
