/*
 * Fills the menu page that gives the player walk stones, experience, ranks and items by way of
 * debug requests. A press first checks that there is a player, then posts the request with the
 * player's id. The game's own state changes only after the answer, either from the values in it or
 * by asking for the player's data again.
 */
#include <spdlog/spdlog.h>

#include "devtools/start/pages.h"
#include "masterdata/tables/items.h"
#include "network/services/debug.h"
#include "save/account.h"
#include "save/player_save.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
#include "state/game/session/wallet.h"

// The page with gifts for the player. The server gives them, so that its data stays consistent.
namespace devtools {

namespace {

using namespace network::services::Debug;
using state::Game;

void AddWalkStones(Game& game, int count) {
  std::make_shared<DebugAddFreeWalkStone>()->Post({game.save.account.playerId, count},
                                                  [&game, count](const auto& result) {
                                                    // Takes the wallet's contents from the answer
                                                    // instead of adding the count locally, so both sides
                                                    // agree.
                                                    game.work.wallet().ReflectWalkStone(result.walkStone);
                                                    spdlog::info("{} walk stones more", count);
                                                  });
}

void AddExperience(Game& game, std::int64_t count) {
  std::make_shared<DebugAddRankExp>()->Post({game.save.account.playerId, count}, [&game, count] {
    game.work.GetPlayer(nullptr);
    game.work.GetWalkStone(nullptr);  // a new rank brings walk stones, so their number is requested again
    spdlog::info("{} experience more", count);
  });
}

void RiseToNextRank(Game& game) {
  const auto player = game.work.playerWork();
  // The table holds the total experience at which a rank begins, so only the difference is
  // requested: with 420 points and a next rank at 500, that is 80. At the highest rank there is no
  // next entry, and nothing is sent.
  const auto next = game.tables.playerRankDictionary().Find(player->rank() + 1);
  if (next != nullptr) AddExperience(game, next->rankExp - player->rankExp());
}

void AddOneOfEachItem(Game& game) {
  // Sends a separate request for each item. The handler copies the id, as the answer may come
  // after the loop has ended.
  for (const auto& item : game.tables.itemDataDictionary())
    std::make_shared<DebugAddItem>()->Post({game.save.account.playerId, item.id, 1},
                                           [id = item.id] { spdlog::info("One more of item {}", id); });
}

}  // namespace

void AddPlayerPage(const Tools& tools) {
  Page& page = tools.menu.page("Gifts");
  // The button's handler copies the gift function, because the parameter is gone by the time of a
  // press. The check for a player sits here so that the gifts may use playerWork() without one of
  // their own.
  const auto add = [&](const char* name, const std::function<void(Game&)>& give) {
    page.AddButton(name, [&game = tools.game, give] {
      if (game.work.playerWork() == nullptr) return spdlog::warn("There is no player yet");
      give(game);
    });
  };
  add("1,000 walk stones", [](Game& game) { AddWalkStones(game, 1000); });
  add("100 experience", [](Game& game) { AddExperience(game, 100); });
  add("The next rank", RiseToNextRank);
  add("One of each item", AddOneOfEachItem);
}

}  // namespace devtools
