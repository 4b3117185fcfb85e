#pragma once

namespace state {
class Game;
}

namespace ui {

// Puts the windows of the map into the catalogue. Once, at start-up.
void AddFieldDialogTemplates(state::Game& game);

}  // namespace ui
