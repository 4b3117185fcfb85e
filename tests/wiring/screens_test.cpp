#include <gtest/gtest.h>

#include "app/flow/sequence_setting.h"
#include "screens/kit/screen_view.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"
#include "ui/roots/back_key.h"

namespace wiring {
namespace {

// Builds the view of each screen. The time that this takes is measured by screens_bench.
TEST(Screens, EveryOneHasAView) {
  const server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  const engine::TempFolder folder;
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  game.RunUntil([] { return !ui::BackKey::instance()->isLocked(); });  // waits until the map is ready
  for (const auto& [name, setting] : app::AllSequences()) {
    engine::Template screen;
    screen.build = setting.build;
    (void)screen.Prototype();  // builds the screen, which adds its view
    engine::Object& view = *ui::UIRoot::FindRoot("Root Main")->children().back();
    ASSERT_NE(view.Get<screens::ScreenView>(), nullptr) << name;
    game.engine.Step(0);  // lays out and draws the view
    engine::Destroy(view);
  }
}

}  // namespace
}  // namespace wiring
