#pragma once

namespace state {
class Game;
}

// The viewers, each a screen of its own. Once, at start-up.
namespace devtools {

void AddActionViewer(state::Game& game);
void AddEffectViewer(state::Game& game);
void AddModelViewer(state::Game& game);
void AddTableViewer(state::Game& game);
void AddRequestViewer(state::Game& game);
void AddSoundTest(state::Game& game);
void AddPictureViewer(state::Game& game);

}  // namespace devtools
