#pragma once

#include "server/town/region.h"
#include "server/town/text.h"

namespace town {

Text QuarterName(int column, int row);  // without its number
Text SectionName(int column, int row);
Text MunicipalityName(Region municipality);
Text PrefectureName(Region prefecture);

}  // namespace town
