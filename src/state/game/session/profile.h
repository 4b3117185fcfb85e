#pragma once

#include <cstdint>
#include <vector>

namespace state {

// What the player's status shows of the time with the game.
struct Profile {
  std::int64_t maxBlockArea = 0, totalBlockArea = 0;  // square metres
  std::int64_t totalMoveDistance = 0;                 // metres
  std::vector<std::int32_t> appeals;                  // badges on show
};

}  // namespace state
