#pragma once

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace screens {

// Puts the scene "Map" into the catalogue: the managers of the map, its cameras and the daylight. It
// fills the map. Once, at start-up.
void AddMapScene(state::Game& game, field::Map& map);

}  // namespace screens
