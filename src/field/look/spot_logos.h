#pragma once

#include "field/look/solids.h"

namespace field {

// The stamp that a spot's name carries: what a stamp rally would count it for.
std::vector<Solid> SpotLogo(int logoId);

}  // namespace field
