#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/image.h"

namespace ui {

// The pictures that a screen chooses from by a number or a name, such as a rarity or a colour, some with a
// tint or a scale of their own.
template <class Key>
class SpriteTable {
 public:
  struct Setting {
    std::shared_ptr<engine::Sprite> sprite;
    std::optional<engine::Colour> color{};
    std::optional<glm::vec3> scale{};
  };

  SpriteTable() = default;
  SpriteTable(std::map<Key, Setting> settings) : settings_(std::move(settings)) {}
  // By their places, from 0.
  SpriteTable(const std::vector<Setting>& settings)
    requires std::same_as<Key, int>
  {
    for (const Setting& setting : settings) settings_.emplace(length(), setting);
  }

  // An unknown key empties the image and gives it back its own size, instead of leaving it as it is.
  bool clearsForUnknown = false;

  const Setting* Find(const Key& key) const {
    const auto found = settings_.find(key);
    return found == settings_.end() ? nullptr : &found->second;
  }
  // False for an unknown key.
  bool SetSprite(engine::Image& image, const Key& key) const {
    const Setting* setting = Find(key);
    if (setting == nullptr) {
      if (clearsForUnknown) {
        image.SetSprite(nullptr);
        image.object().SetLocalScale(glm::vec3(1));
      }
      return false;
    }
    image.SetSprite(setting->sprite);
    if (setting->color) image.SetColour(*setting->color);
    if (setting->scale) image.object().SetLocalScale(*setting->scale);
    return true;
  }
  int length() const { return static_cast<int>(settings_.size()); }

 private:
  std::map<Key, Setting> settings_;
};

// One image and the sprites that it may show.
struct ImageSpritesSetting {
  engine::Ref<engine::Image> m_Image;
  std::vector<std::shared_ptr<engine::Sprite>> m_Sprites;

  // Nothing for a number without a sprite.
  void SetSpriteIndex(int index) {
    if (index >= 0 && index < static_cast<int>(m_Sprites.size())) m_Image->SetSprite(m_Sprites[index]);
  }
};

// Gives the image the size of its sprite, times the two factors. Nothing without a sprite.
inline void FitSpriteSize(engine::Image& image, float widthScale = 1, float heightScale = 1) {
  const auto& sprite = image.sprite();
  if (sprite == nullptr) return;
  image.rect().SetSize(sprite->size() * image.UnitsPerPixel(sprite->pixelsPerUnit) *
                       glm::vec2(widthScale, heightScale));
}

}  // namespace ui
