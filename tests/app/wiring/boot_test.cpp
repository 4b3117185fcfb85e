/*
 * Starts the whole game against a local server and plays it as far as the map, twice. Both games
 * use the same server and the same folder, so the second must find the player that the first one
 * created.
 */
#include <gtest/gtest.h>

#include "app/boot/app_manager.h"
#include "app/flow/back_key.h"
#include "field/city/city_block_manager.h"
#include "server/game_server.h"
#include "state/game/game_work.h"
#include "state/save/user_data.h"
#include "tests/app/wiring/whole_game.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"

namespace App {
namespace {

using server::Fault;

class BootTest : public testing::Test {
 protected:
  server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  engine::TempFolder folder;
};

TEST_F(BootTest, NewPlayerComesOntoTheMapAndIsTheSameOneNextTime) {
  std::string player;
  {
    // The inner block destroys this game before the next one starts, so only what was saved
    // carries over.
    WholeGame game(server.address(), folder.path);
    game.RunUntilScreen("Home");
    player = Work::UserData::instance().playerId;
    EXPECT_FALSE(player.empty());
    game.RunUntil([] { return Work::GameWork::instance()->walkStone() > 0; });  // painted by standing there
  }
  WholeGame game(server.address(), folder.path);
  // The id is read after the home screen has appeared, when the player is known.
  game.RunUntilScreen("Home");
  EXPECT_EQ(Work::UserData::instance().playerId, player);
}

}  // namespace
}  // namespace App
