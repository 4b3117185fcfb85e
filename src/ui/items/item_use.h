#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace state {
class Game;
}

namespace ui {

// Calls `offer` once the server has answered all earlier requests that may change the number of a thing, so
// that the offer is up to date. Until then, the player waits, and may leave.
void WhenSettled(const std::string& thing, std::function<void()> offer,
                 std::function<void()> onLeft = nullptr);

// Uses a thing and reports the result. If the player has several, a window asks for the number.
void OfferItem(state::Game& game, std::int32_t itemId);

// Uses an item, and leaves the messages about the result to the caller.
struct ItemUse {
  std::function<void()> onUsed{}, onRefused{}, onLeft{};
};
void UseItem(state::Game& game, std::int32_t itemId, std::int32_t count, ItemUse use);

// Returns the message after the use of an item, including the new places if it has expanded the item box.
std::string UsedWords(const state::Game& game, std::int32_t itemId, std::int32_t places);

}  // namespace ui
