#pragma once

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace screens {

// Adds the scene "Map" to the catalogue: the managers of the map, its cameras and the daylight. The scene
// sets the members of `map`. Call it once, at start-up.
void AddMapScene(state::Game& game, field::Map& map);

}  // namespace screens
