#include "ui/text/time_left.h"

#include <algorithm>

#include "ui/text/localize_manager.h"
#include "ui/text/text_tag.h"

namespace ui {

namespace {

std::string ClientText(const char* id) { return engine::Ref(LocalizeManager::instance())->GetClientText(id); }

std::string Text(TimeLeft::Unit unit, std::int64_t count) {
  constexpr const char* kUnits[] = {"SYSTEM_TIME_UNIT_S", "SYSTEM_TIME_UNIT_M", "SYSTEM_TIME_UNIT_H",
                                    "SYSTEM_TIME_UNIT_D"};
  return std::to_string(count) + ClientText(kUnits[unit]);
}

}  // namespace

TimeLeft TimeLeftOf(std::int64_t seconds, TimeLeft::Unit largest) {
  constexpr std::int64_t kLengths[] = {1, 60, 3600, 86400};
  int unit = largest;
  while (unit > 0 && seconds <= 2 * kLengths[unit]) --unit;
  return {TimeLeft::Unit(unit), std::max<std::int64_t>(seconds, 0) / kLengths[unit]};
}

std::string TimeLeftText(std::int64_t seconds) {
  const auto [unit, count] = TimeLeftOf(seconds);
  return Text(unit, count);
}

std::string DurationText(std::int64_t minutes) {
  const std::int64_t hours = minutes / 60, rest = minutes % 60;
  if (hours == 0) return Text(TimeLeft::Minutes, rest);
  if (rest == 0) return Text(TimeLeft::Hours, hours);
  return TextTag::ReplaceValue(ClientText("SYSTEM_TIME_HOURS_MINUTES"), std::to_string(hours),
                               std::to_string(rest));
}

}  // namespace ui
