#pragma once

#include "engine/render/renderer.h"

namespace field {
struct Map;
}
namespace state {
class Game;
}

namespace devtools {

// Adds the tools to the running game; F1 opens their menu. Call this after the first scene was built.
void Start(engine::Renderer& renderer, state::Game& game, const field::Map& map);

}  // namespace devtools
