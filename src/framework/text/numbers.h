#pragma once

#include <charconv>
#include <string>
#include <string_view>

namespace framework {

// Returns the value of a decimal text, or `otherwise` if the text isn't a number.
template <class Number>
Number ReadNumber(std::string_view text, Number otherwise) {
  Number number{};
  const char* end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end ? number : otherwise;
}

// Formats a number for the player: 12,345.7. Halves are rounded away from zero.
std::string GroupDigits(double value, int decimals = 0);

}  // namespace framework
