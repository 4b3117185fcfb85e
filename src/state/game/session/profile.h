#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace state {

// The player's totals and choices, as shown on the player's pages.
struct Profile {
  std::int64_t maxBlockArea = 0, totalBlockArea = 0;  // square metres
  std::int64_t totalMoveDistance = 0;                 // metres
  std::vector<std::int32_t> appeals;                  // chosen badges, as last sent by the server
  std::string recoveryCode{};  // moves the player to another device; only the latest is valid

  std::vector<std::int32_t> chosenAppeals() const;  // the latest choice, maybe not yet confirmed
};

}  // namespace state
