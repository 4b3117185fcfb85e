#pragma once

#include <functional>

#include "engine/scene/engine.h"

namespace engine {

// Ends the program when the player closes the window or quits in the game. If something would be lost, isSafe
// returns false: its code then asks the player, and quits by itself if the player insists.
struct Closing {
  static inline std::function<bool()> isSafe;  // empty: always safe

  static void Begin() {
    if (!isSafe || isSafe()) Engine::Current().Quit();
  }
};

}  // namespace engine
