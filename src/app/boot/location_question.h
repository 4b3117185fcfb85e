#pragma once

#include <functional>
#include <memory>

#include "engine/scene/component.h"

namespace app {

// Explains to players who have denied access to their position what the game needs it for, and offers the
// settings of the device. Asks again when the player comes back without having granted it. Part of the
// screens that need the position.
class LocationQuestion : public engine::Component {
 public:
  // Asks the player if access was denied. Call this regularly while the screen is idle. `hold` is called when
  // the question opens, and its result is released when the player has answered.
  void AskWhereDenied(const std::function<std::shared_ptr<void>()>& hold);
  void OnPause(bool paused) override;

 private:
  bool hasAsked_ = false;
};

}  // namespace app
