#pragma once

#include <string_view>
#include <vector>

namespace framework {

// Returns the parts of a text between separators, including empty ones. The parts point into the text.
std::vector<std::string_view> Split(std::string_view text, char separator);

}  // namespace framework
