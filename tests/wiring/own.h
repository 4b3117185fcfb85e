#pragma once

#include <map>
#include <string>

#include "server/call.h"
#include "state/game/game_work.h"
#include "state/game/session/item_box.h"
#include "state/game/session/notes.h"
#include "state/game/session/profile.h"
#include "state/game/session/wallet.h"

namespace wiring {

// The player's belongings. The server knows more of them than the game.
using Own = std::map<std::string, std::int64_t>;

inline Own OwnInGame(const state::GameWork& work) {
  return {{"stones", work.wallet().walkStone()},
          {"paid stones", work.wallet().paidWalkStone()},
          {"notes left", work.notes().remainCount()},
          {"places", work.itemBox().maxInventoryCount()},
          {"badges", work.profile().appeals.size()}};
}
inline Own OwnOnServer(server::Call& call) {
  const server::Player& player = call.player();
  return {{"stones", player.free_stones + player.paid_stones},
          {"paid stones", player.paid_stones},
          {"notes left", player.notes_left},
          {"places", player.inventory},
          {"badges", player.appeals.size()}};
}

}  // namespace wiring
