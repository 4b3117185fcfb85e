#include <algorithm>

#include "devtools/start/pages.h"
#include "masterdata/store/database.h"
#include "network/services/debug.h"
#include "save/player_save.h"
#include "state/game/game_work.h"
#include "state/game/game_work_updater.h"
#include "state/game/player_work.h"
#include "state/game/session/wallet.h"

// Things to give oneself. The server gives them, so that everything else there fits to them.
namespace devtools {

namespace {

using namespace network::services::Debug;
using state::GameWork;

const std::string& PlayerId() { return save::PlayerSave::instance().account.playerId; }

void AddWalkStones(int count) {
  std::make_shared<DebugAddFreeWalkStone>()->Post({PlayerId(), count}, [](const auto& result) {
    GameWork::instance()->wallet().ReflectWalkStone(result.walkStone);
  });
}

void AddExperience(std::int64_t count) {
  std::make_shared<DebugAddRankExp>()->Post({PlayerId(), count},
                                            [] { state::GameWorkUpdater::GetPlayer(nullptr, false); });
}

void RiseToNextRank() {
  const auto player = GameWork::instance()->playerWork();
  if (player == nullptr) return;
  const auto next = masterdata::Database::instance()->playerRankDictionary().Find(player->rank() + 1);
  if (next != nullptr) AddExperience(next->rankExp - player->rankExp());
}

void AddOneOfEachItem() {
  for (const auto& item : masterdata::Database::instance()->itemDataDictionary())
    std::make_shared<DebugAddItem>()->Post({PlayerId(), item.id, 1}, nullptr);
}

}  // namespace

void AddPlayerPage(const Tools& tools) {
  Page& page = tools.menu.page("Gifts");
  page.AddButton("1,000 walk stones", [] { AddWalkStones(1000); });
  page.AddButton("100 experience", [] { AddExperience(100); });
  page.AddButton("The next rank", RiseToNextRank);
  page.AddButton("One of each item", AddOneOfEachItem);
}

}  // namespace devtools
