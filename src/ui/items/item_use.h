#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace state {
class Game;
}

namespace ui {

// Uses one of an item that the player has, and says what came of it.
void UseItem(state::Game& game, std::int32_t itemId);

// The same for whoever has other words for it. Where the server can't be asked, the player decides whether to
// try again or to leave it.
struct ItemUse {
  std::function<void()> onUsed{}, onRefused{}, onLeft{};
};
void UseItem(state::Game& game, std::int32_t itemId, ItemUse use);

// What an item says once it has been used.
std::string UsedWords(const state::Game& game, std::int32_t itemId);

}  // namespace ui
