#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace state {
class Game;
}

namespace ui {

// Before something is offered for a price. What was spent before may still be on its way, when the player has
// left the wait for it: then the offer comes once the game knows what has become of that.
void WhenSettled(const std::string& thing, std::function<void()> offer,
                 std::function<void()> onLeft = nullptr);

// Uses something that the player has, and says what came of it. Of several, the player says how many.
void OfferItem(state::Game& game, std::int32_t itemId);

// Uses an item for whoever has other words for what came of it.
struct ItemUse {
  std::function<void()> onUsed{}, onRefused{}, onLeft{};
};
void UseItem(state::Game& game, std::int32_t itemId, std::int32_t count, ItemUse use);

// What an item says once it has been used, with the places that the item box has got by it.
std::string UsedWords(const state::Game& game, std::int32_t itemId, std::int32_t places);

}  // namespace ui
