#pragma once

#include "engine/canvas/image.h"

namespace ui {

// Shows a picture of the game by its kind and name, such as an item's icon. It is empty until the picture has
// been loaded, and ignores pictures that an earlier call requested.
class GamePicture : public engine::RawImage {
 public:
  enum class Kind {
    ItemIcon,
    ItemImage,
    Skin,
    SkinColour,
    Block,
    SpotLogo,
    Appeal,
    Monster,
    EventBanner,
    ShopBanner
  };

  // Requests a picture. An empty name clears the current one.
  void Show(Kind kind, const std::string& name);

  void OnCreate() override;

 private:
  std::pair<Kind, std::string> shown_;  // the last request
};

GamePicture& AddGamePicture(engine::Object& parent, float size);

}  // namespace ui
