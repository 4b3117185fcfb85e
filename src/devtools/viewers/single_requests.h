#pragma once

#include <functional>
#include <vector>

#include "state/game/game_work.h"

namespace field {
struct Map;
}

namespace devtools {

// A request that a developer can send with the viewer, including some that the game never sends. The answers
// update the game's state as usual.
struct SingleRequest {
  const char* name;
  std::function<void()> send;
  std::function<bool()> hasWhatItTakes = nullptr;  // whether the player can send the request; null: always
};
std::vector<SingleRequest> SingleRequests(const field::Map& map, state::GameWork& work);

}  // namespace devtools
