#pragma once

#include <string_view>
#include <vector>

namespace framework {

// What lies between separators, also where that is nothing. The parts point into the text.
std::vector<std::string_view> Split(std::string_view text, char separator);

}  // namespace framework
