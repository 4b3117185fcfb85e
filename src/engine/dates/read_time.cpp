#include "engine/dates/read_time.h"

#include <cstdio>
#include <string>

namespace engine {

std::optional<std::chrono::sys_time<std::chrono::milliseconds>> ReadTime(std::string_view text,
                                                                         std::chrono::seconds ahead) {
  using namespace std::chrono;
  const std::string copy(text);  // sscanf needs a terminating zero
  int y, h, min, s = 0, end = 0;
  unsigned m, d;
  if (std::sscanf(copy.c_str(), "%4d-%2u-%2u%*1[T ]%2d:%2d%n:%2d%n", &y, &m, &d, &h, &min, &end, &s, &end) <
      5)
    return {};
  const year_month_day date = year(y) / month(m) / day(d);
  if (!date.ok() || h < 0 || h > 23 || min < 0 || min > 59 || s < 0 || s > 59) return {};
  sys_time<milliseconds> time = sys_days(date) + hours(h) + minutes(min) + seconds(s);

  std::string zone = copy.substr(end);
  if (zone.starts_with('.')) {
    int thousandths = 0;
    std::size_t digits = 1;
    for (; digits < zone.size() && zone[digits] >= '0' && zone[digits] <= '9'; ++digits) {
      constexpr int kWorth[] = {0, 100, 10, 1};
      if (digits < std::size(kWorth)) thousandths += (zone[digits] - '0') * kWorth[digits];
    }
    time += milliseconds(thousandths);
    zone.erase(0, digits);
  }
  if (zone.empty()) return time - ahead;
  if (zone == "Z") return time;
  std::erase(zone, ':');
  char sign = 0;
  end = h = min = 0;
  std::sscanf(zone.c_str(), "%c%2d%n%2d%n", &sign, &h, &end, &min, &end);
  if (end != std::ssize(zone)) return {};
  if (sign == '+') return time - hours(h) - minutes(min);
  if (sign == '-') return time + hours(h) + minutes(min);
  return {};
}

}  // namespace engine
