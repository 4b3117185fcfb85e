#pragma once

#include <string>
#include <string_view>

#include "framework/clock/time_manager.h"

namespace framework {

// A date by a pattern of the text tables, such as "yyyy/MM/dd H:mm" or "d MMM yyyy". Doubled letters have
// leading zeros, MMM is the English name of the month, ddd the Japanese one of the day; everything that is no
// such letter stands as it is.
std::string DateText(DateTime date, std::string_view pattern);

}  // namespace framework
