/*
 * Walks through the pattern one run of equal characters at a time and replaces the runs of known
 * letters by parts of the date.
 */
#include "framework/clock/date_text.h"

#include <fmt/format.h>

#include <algorithm>
#include <chrono>

namespace framework {

std::string DateText(DateTime date, std::string_view pattern) {
  constexpr std::string_view kMonths = "JanFebMarAprMayJunJulAugSepOctNovDec";
  constexpr const char* kDays[] = {"日", "月", "火", "水", "木", "金", "土"};
  // Rounds down before 1970 too, so the time of day isn't negative.
  const auto day = std::chrono::floor<std::chrono::days>(date);
  const std::chrono::year_month_day calendar(day);
  const std::chrono::hh_mm_ss time(date - day);
  const unsigned month = static_cast<unsigned>(calendar.month());

  std::string text;
  while (!pattern.empty()) {
    const char letter = pattern[0];
    // find_first_not_of returns npos for the last run, which min cuts to the rest of the pattern.
    const std::size_t count = std::min(pattern.find_first_not_of(letter), pattern.size());
    // Pads but never cuts: 9 becomes "09" for HH, and 2024 stays "2024" for yy.
    const auto number = [&](long value) { text += fmt::format("{:0{}}", value, count); };
    if (letter == 'y') {
      number(static_cast<int>(calendar.year()));
    } else if (letter == 'M' && count == 3) {
      // March: 3 * (3 - 1) = 6, where "Mar" starts.
      text += kMonths.substr(3 * (month - 1), 3);
    } else if (letter == 'M') {
      number(month);
    } else if (letter == 'd' && count == 3) {
      // c_encoding counts from Sunday = 0, the order of kDays.
      text += kDays[std::chrono::weekday(day).c_encoding()];
    } else if (letter == 'd') {
      number(static_cast<unsigned>(calendar.day()));
    } else if (letter == 'H') {
      number(time.hours().count());
    } else if (letter == 'm') {
      number(time.minutes().count());
    } else {
      text += pattern.substr(0, count);
    }
    pattern.remove_prefix(count);
  }
  return text;
}

}  // namespace framework
