#pragma once

#include <string>
#include <string_view>

#include "framework/clock/time_manager.h"

namespace framework {

// Formats a date by a pattern of the text tables, such as "yyyy/MM/dd H:mm" or "d MMM yyyy". Numbers get as
// many digits as their letter is repeated. MMM is the English name of the month, ddd the Japanese name of the
// weekday. All other characters are copied.
std::string DateText(DateTime date, std::string_view pattern);

}  // namespace framework
