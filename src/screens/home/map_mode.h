#pragma once

#include "screens/destinations/home.h"

namespace field {
struct Map;
}
namespace save {
class Settings;
}

namespace screens {

// What the map shows and takes, by what it is for.
void SetMapMode(const field::Map& map, FieldMode mode, const save::Settings& settings);
// While the map is for walking, the spots leave room for an open menu.
void ShowSpots(const field::Map& map, FieldMode mode, const save::Settings& settings);

}  // namespace screens
