#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/canvas/image.h"

namespace ui {

// Maps a number or a name, such as a rarity or a colour, to a picture, which may have a tint or a scale.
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
  // Uses the position of each setting in the list as its key.
  SpriteTable(const std::vector<Setting>& settings)
    requires std::same_as<Key, int>
  {
    for (const Setting& setting : settings) settings_.emplace(length(), setting);
  }

  // Whether an unknown key clears the image and resets its scale, instead of leaving it as it is.
  bool clearsForUnknown = false;

  const Setting* Find(const Key& key) const {
    const auto found = settings_.find(key);
    return found == settings_.end() ? nullptr : &found->second;
  }
  // Shows the picture of a key in an image. Returns false for an unknown key.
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

  void SetSpriteIndex(int index) {
    if (index >= 0 && index < static_cast<int>(m_Sprites.size())) m_Image->SetSprite(m_Sprites[index]);
  }
};

// Gives the image the size of its sprite, multiplied by the two factors.
inline void FitSpriteSize(engine::Image& image, float widthScale = 1, float heightScale = 1) {
  const auto& sprite = image.sprite();
  if (sprite == nullptr) return;
  image.rect().SetSize(sprite->size() * image.UnitsPerPixel(sprite->pixelsPerUnit) *
                       glm::vec2(widthScale, heightScale));
}

}  // namespace ui
