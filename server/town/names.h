#pragma once

#include <string>

#include "server/town/region.h"

namespace town {

// Whatever players read, in both languages.
struct Text {
  std::string ja, en;
};
using Language = std::string Text::*;

Text QuarterName(int column, int row);  // without its number
Text SectionName(int column, int row);
Text MunicipalityName(Region municipality);
Text PrefectureName(Region prefecture);

// A region's own name behind that of what it lies in, parted by "|".
Text Within(const Text& whole, const Text& part);

}  // namespace town
