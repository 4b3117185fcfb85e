#pragma once

#include <string>
#include <string_view>

namespace framework {

// Replaces `part` by `by` everywhere. The inserted text isn't searched again.
std::string ReplaceAll(std::string text, std::string_view part, std::string_view by);

// Replaces "[VALUE:<index>]", a placeholder in texts of the game and of the server, by the value.
std::string FillValue(std::string text, int index, std::string_view value);

}  // namespace framework
