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

// Shares textures by path, such as icons, banners and logos. A texture stays loaded until UnloadAll. One
// object of the first scene owns the loader.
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

  // Returns an empty path for an empty name.
  static std::string GetFullPath(std::string_view textureName, TextureKind kind);

  // Calls back immediately if the texture is loaded already, and with null if it doesn't exist. If
  // `dependsOnSequence` is set, the request is dropped when the screen closes first. Returns false for an
  // empty path.
  bool Load(const std::string& path, OnLoaded onLoaded, bool dependsOnSequence);
  // Releases a texture that was loaded independently of the screen, and clears the path.
  void Unload(std::string& path);
  void UnloadAllDependsOnSequence();
  void UnloadAll() { textures_.clear(); }
  void Release(const std::string& path) { textures_.erase(path); }

 private:
  struct TextureResource {
    int residents = 0, dependents = 0;  // users independent of the screen, and users that depend on it
    bool isLoaded = false;
    Texture texture;
    std::vector<OnLoaded> waiting;

    bool isUnwanted() const { return !isLoaded && residents <= 0 && dependents <= 0; }
  };
  std::map<std::string, std::shared_ptr<TextureResource>> textures_;
};

}  // namespace app
