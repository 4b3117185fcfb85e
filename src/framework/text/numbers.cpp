#include "framework/text/numbers.h"

#include <fmt/format.h>

#include <cmath>

namespace framework {

std::string GroupDigits(double value, int decimals) {
  const double unit = std::pow(10, decimals);
  std::string text = fmt::format("{:.{}f}", std::round(std::abs(value) * unit) / unit, decimals);
  for (int at = static_cast<int>(std::min(text.find('.'), text.size())) - 3; at > 0; at -= 3)
    text.insert(at, ",");
  const bool isZero = text.find_first_not_of("0.") == text.npos;
  return value < 0 && !isZero ? "-" + text : text;
}

}  // namespace framework
