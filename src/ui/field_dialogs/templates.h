#pragma once

namespace App::UI {

// Puts the windows of the map into the catalogue. Once, at start-up.
void AddFieldDialogTemplates();

}  // namespace App::UI
