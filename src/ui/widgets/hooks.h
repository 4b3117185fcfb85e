#pragma once

#include "ui/widgets/game_picture.h"

namespace ui {

// What the interface needs of the layers above it, filled at start-up in one assignment: the compiler then
// asks for each.
struct Hooks {
  using OnTexture = std::function<void(std::shared_ptr<engine::Texture>)>;  // null where there is none

  std::function<void(const std::string& id)> playSound;
  std::function<void(const std::string& id, const glm::vec3& place)> playSoundAt;
  std::function<void(GamePicture::Kind kind, const std::string& name, OnTexture onLoaded)> loadPicture;
  std::function<void(const std::string& address, OnTexture onLoaded)> loadWebPicture;
  std::function<void()> showNews, showInquiry;  // of the help desk
};
inline Hooks hooks;

}  // namespace ui
