#include "framework/records/value_text.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <cstdio>

namespace framework {

std::string NumberText(double number, int digits) { return fmt::format("{:.{}G}", number, digits); }

const char* EnumName(const Shape& shape, Wide number) {
  for (const Shape::Enumerator& enumerator : shape.enumerators) {
    if (enumerator.value == number) return enumerator.name;
  }
  return nullptr;
}

std::string TimeText(std::chrono::sys_seconds time) {
  return fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(time.time_since_epoch().count()));
}

std::optional<std::chrono::sys_seconds> ParseTime(std::string_view text) {
  using namespace std::chrono;
  const std::string copy(text);  // with an end for sscanf
  int y, h, min, s, end = 0;
  unsigned m, d;
  if (std::sscanf(copy.c_str(), "%4d-%2u-%2uT%2d:%2d:%2d%n", &y, &m, &d, &h, &min, &s, &end) != 6) return {};
  const year_month_day date = year(y) / month(m) / day(d);
  if (!date.ok() || h < 0 || h > 23 || min < 0 || min > 59 || s < 0 || s > 59) return {};
  sys_seconds time = sys_days(date) + hours(h) + minutes(min) + seconds(s);

  std::string zone = copy.substr(end);
  if (zone.starts_with('.')) zone.erase(0, zone.find_first_not_of("0123456789", 1));
  if (zone.empty() || zone == "Z") return time;
  char sign;
  end = 0;
  if (std::sscanf(zone.c_str(), "%c%2d:%2d%n", &sign, &h, &min, &end) != 3 || end != 6) return {};
  if (sign == '+') return time - hours(h) - minutes(min);
  if (sign == '-') return time + hours(h) + minutes(min);
  return {};
}

}  // namespace framework
