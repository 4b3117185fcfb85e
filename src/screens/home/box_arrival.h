#pragma once

#include <string>

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace screens {

// Shows the boxes that the player has found around the character. Their contents fly to the character when
// the player returns from the screen on which they open. Returns false, and shows nothing, if the character
// isn't in view.
bool BringBoxes(const field::Map& map, const state::Game& game);

}  // namespace screens
