#pragma once

#include <cstdint>
#include <string>

#include "state/game/game.h"

namespace ui {

// Uses one of an item that the player has, and says what came of it.
void UseItem(state::Game& game, std::int32_t itemId);

// What an item says once it has been used.
std::string UsedWords(const state::Game& game, std::int32_t itemId);

}  // namespace ui
