#include "ui/text/time_left.h"

#include <algorithm>

#include "ui/text/localize_manager.h"

namespace ui {

TimeLeft TimeLeftOf(std::int64_t seconds, TimeLeft::Unit largest) {
  constexpr std::int64_t kLengths[] = {1, 60, 3600, 86400};
  int unit = largest;
  while (unit > 0 && seconds <= 2 * kLengths[unit]) --unit;
  return {TimeLeft::Unit(unit), std::max<std::int64_t>(seconds, 0) / kLengths[unit]};
}

std::string TimeLeftText(std::int64_t seconds) {
  constexpr const char* kUnits[] = {"SYSTEM_TIME_UNIT_S", "SYSTEM_TIME_UNIT_M", "SYSTEM_TIME_UNIT_H",
                                    "SYSTEM_TIME_UNIT_D"};
  const auto [unit, count] = TimeLeftOf(seconds);
  const engine::Ref<LocalizeManager> texts(LocalizeManager::instance());
  return std::to_string(count) + texts->GetClientText(kUnits[unit]);
}

}  // namespace ui
