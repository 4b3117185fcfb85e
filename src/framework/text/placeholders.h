#pragma once

#include <string>
#include <string_view>

namespace framework {

// With `by` wherever `part` stands. What was put in isn't searched again.
std::string ReplaceAll(std::string text, std::string_view part, std::string_view by);

// With the value wherever "[VALUE:<index>]" stands, as texts of the game and of the server have it.
std::string FillValue(std::string text, int index, std::string_view value);

}  // namespace framework
