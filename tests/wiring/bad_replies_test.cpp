#include <gmock/gmock.h>

#include <chrono>
#include <random>
#include <thread>

#include "field/blocks/city_block.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_taps.h"
#include "field/player/character_object_manager.h"
#include "field/world/map.h"
#include "server/game_server.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/support/log_guard.h"
#include "tests/support/rounds.h"
#include "tests/wiring/whole_game.h"
#include "ui/roots/back_key.h"

// One reply in five is cut off, null, of another shape, or incomplete, while a player walks about and taps
// here and there. Afterwards, the game continues without a restart.

namespace wiring {
namespace {

using server::Fault;

struct BadReplies : testing::Test {
  BadReplies() { setenv("PATH", folder.path.c_str(), 1); }  // without a PATH, no browser opens

  // Taps a random place, and a button every second time.
  void Tap() {
    glm::vec2 place(random() % 540, random() % 960);
    std::vector<engine::Button*> buttons = game.InWindows<engine::Button>();
    if (buttons.empty()) buttons = ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<engine::Button>();
    if (random() % 2 == 0 && !buttons.empty()) {
      const auto corners = engine::RectOf(buttons[random() % buttons.size()]->object()).corners();
      place = glm::vec2(corners[0] + corners[2]) / 2.f;
    }
    game.input.Inject(engine::MouseEvent{engine::MouseEvent::Press, place});
    game.input.Inject(engine::MouseEvent{engine::MouseEvent::Release, place});
  }
  void Play(int frames) {
    game.RunUntil([&] {
      if (frames % 8 == 0) Tap();
      if (random() % 100 == 0) game.Press();  // some screens only continue with this button
      if (random() % 300 == 0) ui::BackKey::instance()->PressBackKey();
      return --frames <= 0;
    });
  }
  // Leaves all screens and windows that have been opened.
  void ReturnToTheMap() {
    int frame = 0;
    game.RunUntil([&] {
      game.Press();
      const std::string& screen = game.flow().sequenceName();
      const bool isOnTheWay = screen == "Loading" || screen == "Title" || screen == "PlayerCreation";
      // Some windows on the way want an input, such as a code, but most of them only need an OK.
      if (++frame % (isOnTheWay ? 600 : 30) == 0 && screen != "Home") ui::BackKey::instance()->PressBackKey();
      return game.IsOpen("Home") && game.InWindows<engine::Button>().empty() &&
             !ui::BackKey::instance()->isLocked();
    });
  }

  engine::TempFolder folder;
  server::GameServer server{{.masterdata = MASTERDATA_FOLDER, .sounds = "assets/sound/packs", .gifts = true}};
  WholeGame game{server.address(), folder.path};
  std::mt19937 random{std::random_device{}()};
};

TEST_F(BadReplies, DontStopTheGame) {
  // A table may arrive damaged twice, and a game event may be unreadable.
  const ExpectError table("master table", ExpectError::Perhaps),
      event("event listener", ExpectError::Perhaps);
  game.RunUntilScreen("Home");
  for (const Fault::Kind kind : {Fault::Truncate, Fault::Omit, Fault::Reshape, Fault::Null})
    server.Misbehave({.kind = kind, .times = 1 << 30, .percent = 6});
  PlayRounds(20, [&](int second) {
    if (second % 4 == 0) {
      const auto direction = [&] { return static_cast<float>(random() % 3) - 1; };
      game.steering = {.direction = {direction(), direction()}, .fast = true};
    }
    Play(30);
  });
  server.Behave();
  ReturnToTheMap();
  // Walks to a block that wasn't visited before. The frames are so fast that this is a ride, which visits
  // blocks, too.
  const auto& city = *game.map->city;
  std::string next;
  game.steering = {.direction = {0, 1}, .fast = true};
  game.RunUntil([&] {
    game.Press();
    if (const auto* block = city.GetBlock(next)) return block->visited();
    const glm::vec3 ahead = field::PlayerFigure(*game.map)->position() + glm::vec3(0, 0, 100);
    const std::string id = city.taps().GetBlockIdOfTap(ahead, 10);
    const auto* block = city.GetBlock(id);
    if (block != nullptr && block->canCommunicate() && !block->visited()) next = id;
    return false;
  });
}

}  // namespace
}  // namespace wiring
