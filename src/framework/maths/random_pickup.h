#pragma once

#include <span>

namespace Fwk::Core {

// Draws an index, each as often as its rate says. The number of rates when all of them are 0.
struct RandomPickup {
  static int GetRandomIndex(std::span<const int> rates);
};
struct RandomPickupF {
  static int GetRandomIndex(std::span<const float> rates);
};

}  // namespace Fwk::Core
