#pragma once

namespace field {
struct Map;
}
namespace state {
class Game;
}

// Registers the viewers, each of which is a screen. Called once, at start-up.
namespace devtools {

void AddActionViewer(state::Game& game, const field::Map& map);
void AddEffectViewer(state::Game& game, const field::Map& map);
void AddModelViewer(state::Game& game, const field::Map& map);
void AddTableViewer(state::Game& game, const field::Map& map);
void AddRequestViewer(state::Game& game, const field::Map& map);
void AddSoundTest(state::Game& game, const field::Map& map);
void AddPictureViewer(state::Game& game, const field::Map& map);

}  // namespace devtools
