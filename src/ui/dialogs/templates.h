#pragma once

namespace ui {

// Puts the templates of the system's own windows into the catalogue. Once, at start-up.
void AddDialogTemplates();

}  // namespace ui
