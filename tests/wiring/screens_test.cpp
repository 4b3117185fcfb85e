#include <gtest/gtest.h>

#include <ctime>

#include "app/flow/sequence_setting.h"
#include "screens/kit/screen_view.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/wiring/whole_game.h"

namespace wiring {
namespace {

// A player who opens a screen must not feel it being made. Time of the processor, which a busy machine
// doesn't stretch.
TEST(Screens, EveryViewOpensWithinFiftyMilliseconds) {
  const server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs"}};
  const engine::TempFolder folder;
  WholeGame game(server.address(), folder.path);
  game.RunUntilScreen("Home");
  for (const auto& [name, setting] : app::AllSequences()) {
    const std::clock_t begin = std::clock();
    engine::Template screen;
    screen.build = setting.build;
    (void)screen.Prototype();  // the screen itself stays asleep
    engine::Object& view = *ui::UIRoot::FindRoot("Root Main")->children().back();
    ASSERT_NE(view.Get<screens::ScreenView>(), nullptr) << name;
    game.engine.Step(0);  // its first layout and picture
    const double spent = 1000. * (std::clock() - begin) / CLOCKS_PER_SEC;
    EXPECT_LT(spent, 50) << name;
    RecordProperty(name, std::to_string(spent));
    engine::Destroy(view);
  }
}

}  // namespace
}  // namespace wiring
