#pragma once

namespace App::UI {

// Puts the celebrations into the catalogue. Once, at start-up.
void AddProductionTemplates();

}  // namespace App::UI
