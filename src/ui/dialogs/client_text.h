#pragma once

#include <string>
#include <string_view>

namespace ui {

// Returns a text of the game in the player's language.
std::string ClientText(std::string_view id);

}  // namespace ui
