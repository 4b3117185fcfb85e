#pragma once

#include <string>

namespace ui {

// Returns the last of a block's names, which is that of the smallest area: "Japan|Midori|Station front" →
// "Station front"
inline std::string LastBlockName(const std::string& names) {
  const auto end = names.find_last_not_of('|');
  if (end == names.npos) return names;
  const auto before = names.rfind('|', end);
  const auto start = before == names.npos ? 0 : before + 1;
  return names.substr(start, end + 1 - start);
}

}  // namespace ui
