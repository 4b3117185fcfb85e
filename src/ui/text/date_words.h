#pragma once

#include <cstdint>
#include <string>

namespace ui {

// Formats a time, in Unix seconds, in the player's time zone, with the date pattern of a client text such as
// "NOTE_DATE". All patterns of a language write dates in the same form.
std::string DateWords(const char* patternId, std::int64_t unixTime);

// Returns a text with the hour at which the game's days begin in the player's time zone, for all texts about
// today. The days are those of Japan; the text is empty if they begin at midnight for the player.
std::string WhenDaysBegin();
// Returns a client text about today, with WhenDaysBegin after it if that isn't empty.
std::string WordsOfToday(const char* textId);

}  // namespace ui
