#pragma once

#include "engine/canvas/image.h"

namespace ui {

// A picture of the game by its kind and name, such as an item's icon. It shows nothing until it is there, and
// never one that was asked for before another.
class GamePicture : public engine::RawImage {
 public:
  enum class Kind { ItemIcon, ItemImage, Skin, SkinColour, Block, SpotLogo, Appeal, EventBanner, ShopBanner };

  // Without a name: nothing.
  void Show(Kind kind, const std::string& name);

  void OnCreate() override;

 private:
  std::pair<Kind, std::string> shown_;  // asked for last
};

GamePicture& AddGamePicture(engine::Object& parent, float size);

}  // namespace ui
