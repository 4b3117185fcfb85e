#pragma once

namespace ui {

// Puts the windows in which something is chosen into the game.
void AddDateTimeWindows();
void AddPictureWindow();

}  // namespace ui
