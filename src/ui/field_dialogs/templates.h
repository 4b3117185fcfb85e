#pragma once

namespace state {
class Game;
}

namespace ui {

// Registers the windows of the map. Called once, at start-up.
void AddFieldDialogTemplates(state::Game& game);

}  // namespace ui
