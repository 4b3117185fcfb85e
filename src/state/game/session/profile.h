#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace state {

// What the player's pages show of the time with the game.
struct Profile {
  std::int64_t maxBlockArea = 0, totalBlockArea = 0;  // square metres
  std::int64_t totalMoveDistance = 0;                 // metres
  std::vector<std::int32_t> appeals;                  // badges on show, as the server has last told
  std::string recoveryCode{};  // takes the player to another device; the last one counts

  std::vector<std::int32_t> chosenAppeals() const;  // also before the server has answered that
};

}  // namespace state
