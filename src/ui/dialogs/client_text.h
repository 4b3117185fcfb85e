#pragma once

#include <string>
#include <string_view>

namespace ui {

// In the player's language.
std::string ClientText(std::string_view id);

}  // namespace ui
