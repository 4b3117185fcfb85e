#pragma once

#include "field/look/solids.h"

namespace App::Field::Look {

// The stamp that a spot's name carries: what a stamp rally would count it for.
std::vector<Solid> SpotLogo(int logoId);

}  // namespace App::Field::Look
