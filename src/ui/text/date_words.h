#pragma once

#include <cstdint>
#include <string>

namespace ui {

// A time, in Unix seconds, by the date pattern of a client text such as "NOTE_DATE". The patterns of a
// language write a date in the same form.
std::string DateWords(const char* patternId, std::int64_t unixTime);

}  // namespace ui
