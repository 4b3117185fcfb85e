#pragma once

#include "masterdata/store/database.h"
#include "masterdata/store/folder_source.h"
#include "network/request/shared_records.h"
#include "state/game/game_work.h"
#include "state/game/session/wallet.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/field_dialogs/templates.h"

namespace ui {

// The windows of the map, with the game's own tables and a player who has some walk stones.
inline void AddFieldWorld(std::int64_t walkStones = 250) {
  static masterdata::FolderSource folder(MASTERDATA_FOLDER);
  AddFieldDialogTemplates();
  masterdata::Database::Create({folder, folder, [] { return 0; }});
  masterdata::Database::instance()->LoadMasterData();
  auto& game = engine::Object::Create("game").Add<state::GameWork>();
  game.InitializeWork();
  game.wallet().ReflectWalkStone(network::records::WalkStone{
      .paidWalkStone = "0", .freeWalkStone = std::to_string(walkStones), .earned = 0, .spend = 0});
}

}  // namespace ui
