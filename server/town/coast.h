#pragma once

#include "server/town/shape.h"

namespace town {

// How far inland a point of the ground lies, in metres; negative at sea. The country is a chain of islands,
// whose coast noise frays into bays, capes and smaller islands.
double Inland(Vec ground);

// Whether a section of the grid of main roads is land. A section is either whole or not there.
bool IsLand(int column, int row);

// Beyond Japan there is no map.
bool OverJapan(const Box& box);

}  // namespace town
