#pragma once

#include <string>
#include <string_view>

namespace engine {

// Decodes a text, whose positions are then counted in code points, so that no character is ever cut. Each
// invalid byte sequence becomes one replacement character.
std::u32string DecodeUtf8(std::string_view text);
void DecodeUtf8(std::string_view text, std::u32string& result);
std::string EncodeUtf8(std::u32string_view text);
std::size_t CountCharacters(std::string_view text);
// Removes invisible characters from both ends, such as the wide spaces of Japanese keyboards.
std::string_view Trim(std::string_view text);

}  // namespace engine
