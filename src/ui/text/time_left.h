#pragma once

#include <cstdint>
#include <string>

namespace ui {

// How long something still lasts, as one number: in the largest unit of which more than two are left, so that
// 89 minutes aren't "an hour" anywhere.
struct TimeLeft {
  enum Unit { Seconds, Minutes, Hours, Days };

  Unit unit = Seconds;
  std::int64_t count = 0;
};
TimeLeft TimeLeftOf(std::int64_t seconds, TimeLeft::Unit largest = TimeLeft::Days);

// "3 days"
std::string TimeLeftText(std::int64_t seconds);

}  // namespace ui
