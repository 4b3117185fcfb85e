#pragma once

#include "engine/render/renderer.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace devtools {

// Adds walking by Shift + click to the running game and, if `withMenu`, the tools, whose menu F1 opens. Call
// this after the first scene was built.
void Start(engine::Renderer& renderer, state::Game& game, const field::Map& map, bool withMenu);

}  // namespace devtools
