#pragma once

namespace ui {

// Add the templates of the windows in which the player picks a date, a time or a picture.
void AddDateTimeWindows();
void AddPictureWindow();

}  // namespace ui
