#pragma once

namespace ui {

// Puts the celebrations into the catalogue. Once, at start-up.
void AddProductionTemplates();

}  // namespace ui
