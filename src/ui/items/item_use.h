#pragma once

#include <cstdint>
#include <string>

namespace ui {

// Uses one of an item that the player has, and says what came of it.
void UseItem(std::int32_t itemId);

// What an item says once it has been used.
std::string UsedWords(std::int32_t itemId);

}  // namespace ui
