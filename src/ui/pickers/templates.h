#pragma once

namespace App::UI {

// Puts the windows in which something is chosen into the game.
void AddDateTimeWindows();
void AddPictureWindow();

}  // namespace App::UI
