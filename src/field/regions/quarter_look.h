#pragma once

#include <glm/vec4.hpp>
#include <string_view>

namespace field {

// What a quarter looks like, wherever it is seen: on its own layer and as a part of its town.
struct QuarterLook {
  glm::vec4 ground, streets;  // its own, and those around it
  float lit;                  // how much of them is lamplight: 0 by day, and where nothing is painted
};
// The look of a painted share of 0 to 1, by night as far as that has come. Quarters differ a little.
QuarterLook LookOfQuarter(std::string_view id, float share, float night);

}  // namespace field
