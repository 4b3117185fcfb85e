#pragma once

namespace state {
class Game;
}

namespace screens {

// Puts the scene "Map" into the catalogue: the managers of the map, its cameras and the daylight. Once, at
// start-up.
void AddMapScene(state::Game& game);

}  // namespace screens
