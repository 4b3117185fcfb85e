#include <algorithm>

#include "devtools/start/pages.h"
#include "network/services/debug.h"
#include "state/game/game_work_updater.h"
#include "state/game/player_work.h"
#include "state/game/session/wallet.h"

// Things to give oneself. The server gives them, so that everything else there fits to them.
namespace devtools {

namespace {

using namespace network::services::Debug;

void AddWalkStones(state::Game& game, int count) {
  std::make_shared<DebugAddFreeWalkStone>()->Post(
      {game.save.account.playerId, count},
      [&game](const auto& result) { game.work.wallet().ReflectWalkStone(result.walkStone); });
}

void AddExperience(const state::Game& game, std::int64_t count) {
  std::make_shared<DebugAddRankExp>()->Post({game.save.account.playerId, count},
                                            [] { state::GameWorkUpdater::GetPlayer(nullptr, false); });
}

void RiseToNextRank(const state::Game& game) {
  const auto player = game.work.playerWork();
  if (player == nullptr) return;
  const auto next = game.tables.playerRankDictionary().Find(player->rank() + 1);
  if (next != nullptr) AddExperience(game, next->rankExp - player->rankExp());
}

void AddOneOfEachItem(const state::Game& game) {
  for (const auto& item : game.tables.itemDataDictionary())
    std::make_shared<DebugAddItem>()->Post({game.save.account.playerId, item.id, 1}, nullptr);
}

}  // namespace

void AddPlayerPage(const Tools& tools) {
  Page& page = tools.menu.page("Gifts");
  state::Game& game = tools.game;
  page.AddButton("1,000 walk stones", [&game] { AddWalkStones(game, 1000); });
  page.AddButton("100 experience", [&game] { AddExperience(game, 100); });
  page.AddButton("The next rank", [&game] { RiseToNextRank(game); });
  page.AddButton("One of each item", [&game] { AddOneOfEachItem(game); });
}

}  // namespace devtools
