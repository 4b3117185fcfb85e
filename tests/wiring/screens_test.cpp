#include <gtest/gtest.h>

#include "app/flow/sequence_setting.h"
#include "screens/kit/screen_view.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"
#include "ui/roots/back_key.h"

namespace wiring {
namespace {

// How long it takes is for screens_bench to say.
TEST(Screens, EveryOneHasAView) {
  const server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  const engine::TempFolder folder;
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  game.RunUntil([] { return !ui::BackKey::instance()->isLocked(); });  // it stands
  for (const auto& [name, setting] : app::AllSequences()) {
    engine::Template screen;
    screen.build = setting.build;
    (void)screen.Prototype();  // the screen itself stays asleep
    engine::Object& view = *ui::UIRoot::FindRoot("Root Main")->children().back();
    ASSERT_NE(view.Get<screens::ScreenView>(), nullptr) << name;
    game.engine.Step(0);  // its first layout and picture
    engine::Destroy(view);
  }
}

}  // namespace
}  // namespace wiring
