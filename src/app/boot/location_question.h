#pragma once

#include <functional>
#include <memory>

#include "engine/scene/component.h"

namespace app {

// Part of the screens that need the position. It tells players who keep theirs to themselves what it is for,
// and offers the settings of the device: until they go there, and again when they come back without it.
class LocationQuestion : public engine::Component {
 public:
  // To be called again and again while the screen is idle. What `hold` gives is held until the player has
  // answered.
  void AskWhereDenied(const std::function<std::shared_ptr<void>()>& hold);
  void OnPause(bool paused) override;

 private:
  bool hasAsked_ = false;
};

}  // namespace app
