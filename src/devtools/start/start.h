#pragma once

#include "engine/render/renderer.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace devtools {

// Puts the tools into the running game: F1 opens their menu. After its first scene has been built.
void Start(engine::Renderer& renderer, state::Game& game, const field::Map& map);

}  // namespace devtools
