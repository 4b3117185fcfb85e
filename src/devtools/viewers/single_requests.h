#pragma once

#include <functional>
#include <vector>

#include "state/game/game_work.h"

namespace field {
struct Map;
}

namespace devtools {

// Requests that can be sent by themselves, also such as the game never sends. What an answer changes for the
// player, the game knows afterwards.
struct SingleRequest {
  const char* name;
  std::function<void()> send;
  std::function<bool()> hasWhatItTakes = nullptr;  // the player; always, where there is none
};
std::vector<SingleRequest> SingleRequests(const field::Map& map, state::GameWork& work);

}  // namespace devtools
