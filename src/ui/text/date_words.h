#pragma once

#include <cstdint>
#include <string>

namespace ui {

// A time, in Unix seconds, on the player's clock, by the date pattern of a client text such as "NOTE_DATE".
// The patterns of a language write a date in the same form.
std::string DateWords(const char* patternId, std::int64_t unixTime);

// The game's days are Japan's. Where the player's clock shows another hour at their beginning, this tells
// which one, for all that speaks of today; else it is empty.
std::string WhenDaysBegin();
// A client text that speaks of today, and that.
std::string WordsOfToday(const char* textId);

}  // namespace ui
