#pragma once

#include <string>
#include <string_view>

namespace engine {

// Escaped encodes a text for use in a part of a web address, and Unescaped decodes it: "a/b c" is
// "a%2Fb%20c".
std::string Escaped(std::string_view text);
std::string Unescaped(std::string_view text);

}  // namespace engine
