#pragma once

#include <string>

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace screens {

// The boxes that the player has found come to the figure, each in the look of its kind. What they hold flies
// to it once the player is back from seeing them opened. False where the figure isn't in sight.
bool BringBoxes(const field::Map& map, const state::Game& game);

}  // namespace screens
