#pragma once

#include <functional>

#include "engine/scene/engine.h"

namespace engine {

// The player ends the program: by its window, or in the game. Who knows what would be lost asks first, and
// quits where the player insists.
struct Closing {
  static inline std::function<bool()> isSafe;  // none: always

  static void Begin() {
    if (!isSafe || isSafe()) Engine::Current().Quit();
  }
};

}  // namespace engine
