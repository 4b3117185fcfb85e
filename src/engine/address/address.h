#pragma once

#include <string>
#include <string_view>

namespace engine {

// Text from outside as a part of a web address, and back: "a/b c" is "a%2Fb%20c".
std::string Escaped(std::string_view text);
std::string Unescaped(std::string_view text);

}  // namespace engine
