#include "framework/maths/vector2d.h"

#include <fmt/format.h>

#include <algorithm>

namespace Fwk::Core {
namespace {

std::string Fixed(double value, int decimals) {
  const std::string scientific = fmt::format("{:.14e}", value);  // 15 digits
  const std::size_t e = scientific.find('e');
  if (e == std::string::npos) return scientific;  // not a number, or endless
  const int exponent = std::stoi(scientific.substr(e + 1));
  const int sound = std::clamp(14 - exponent, 0, decimals);
  // One step outwards, so that a half goes up although the double may lie just below it.
  const double outwards = std::nextafter(value, std::copysign(HUGE_VAL, value));
  return fmt::format("{:.{}Lf}", outwards, sound) + std::string(decimals - sound, '0');
}

}  // namespace

std::string Vector2d::ToString(int decimals) const {
  return "( " + Fixed(x, decimals) + ", " + Fixed(y, decimals) + " )";
}

}  // namespace Fwk::Core
