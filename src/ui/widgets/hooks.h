#pragma once

#include "ui/widgets/game_picture.h"

namespace ui {

// The functions that the interface needs from the layers above it. Set all of them at start-up in one
// assignment.
struct Hooks {
  using OnTexture = std::function<void(std::shared_ptr<engine::Texture>)>;  // null if there is no picture

  std::function<void(const std::string& id)> playSound;
  std::function<void(const std::string& id, const glm::vec3& place)> playSoundAt;
  std::function<void(GamePicture::Kind kind, const std::string& name, OnTexture onLoaded)> loadPicture;
  std::function<void(const std::string& address, OnTexture onLoaded)> loadWebPicture;
  std::function<void()> showNews, showInquiry;  // open pages of the help desk
};
inline Hooks hooks;

}  // namespace ui
