#pragma once

#include "masterdata/store/folder_source.h"
#include "network/request/shared_records.h"
#include "state/game/session/wallet.h"
#include "tests/state/game/add_game.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/field_dialogs/templates.h"

namespace ui {

// Adds the windows of the map, with the game's own tables and a player who has some walk stones.
inline state::Game& AddFieldWorld(std::int64_t walkStones = 250) {
  static masterdata::FolderSource folder(MASTERDATA_FOLDER);
  state::Game& game = AddGame({folder, folder, [] { return 0; }});
  LocalizeManager::instance()->m_Tables = game.tables;
  AddFieldDialogTemplates(game);
  game.work.wallet().ReflectWalkStone(network::records::WalkStone{
      .paidWalkStone = "0", .freeWalkStone = std::to_string(walkStones), .earned = 0, .spend = 0});
  return game;
}

}  // namespace ui
