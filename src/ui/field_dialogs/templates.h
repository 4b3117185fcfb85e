#pragma once

namespace ui {

// Puts the windows of the map into the catalogue. Once, at start-up.
void AddFieldDialogTemplates();

}  // namespace ui
