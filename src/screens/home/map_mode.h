#pragma once

#include "screens/destinations/home.h"

namespace field {
struct Map;
}
namespace save {
class Settings;
}

namespace screens {

// Sets what the map shows in a mode, and what can be tapped.
void SetMapMode(const field::Map& map, FieldMode mode, const save::Settings& settings);
// Shows the spots for a mode. In normal mode, it also depends on whether the menu is open.
void ShowSpots(const field::Map& map, FieldMode mode, const save::Settings& settings);

}  // namespace screens
