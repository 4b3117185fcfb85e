#pragma once

namespace ui {

// Adds the templates of the celebrations to the catalogue. Call it once, at start-up.
void AddProductionTemplates();

}  // namespace ui
