#pragma once

#include <glm/vec4.hpp>
#include <string_view>

namespace field {

// The look of a quarter, which is the same on its own layer and as a part of its town.
struct QuarterLook {
  glm::vec4 ground, streets;  // colours of the quarter, and of the streets around it
  float lit;                  // share of lamplight in the streets: 0 by day, and if nothing is painted
};
// Returns the look for a painted share from 0 to 1. `night` is 0 by day, 1 by night, and between them at
// dusk. The colours differ slightly from quarter to quarter.
QuarterLook LookOfQuarter(std::string_view id, float share, float night);

}  // namespace field
