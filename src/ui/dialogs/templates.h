#pragma once

namespace ui {

// Registers the templates of the system's windows. Called once, at start-up.
void AddDialogTemplates();

}  // namespace ui
