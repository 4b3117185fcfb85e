#pragma once

#include <cstdint>
#include <string>

namespace ui {

// The time until something ends, as one number. The unit is the largest one of which more than two are left,
// so that 89 minutes are never shown as one hour.
struct TimeLeft {
  enum Unit { Seconds, Minutes, Hours, Days };

  Unit unit = Seconds;
  std::int64_t count = 0;
};
TimeLeft TimeLeftOf(std::int64_t seconds, TimeLeft::Unit largest = TimeLeft::Days);

// Returns a text such as "3 days".
std::string TimeLeftText(std::int64_t seconds);
// Returns an exact length of time, such as "2 h 30 min".
std::string DurationText(std::int64_t minutes);

}  // namespace ui
