#include <gmock/gmock.h>

#include <chrono>
#include <random>
#include <thread>

#include "server/game_server.h"
#include "state/game/game.h"
#include "state/game/game_work.h"
#include "state/game/player_work.h"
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
  const auto experience = [&] { return game.state->work.playerWork()->rankExp(); };
  const auto before = experience();
  game.steering = {.direction = {0, 1}, .fast = true};
  game.RunUntil([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));  // otherwise the walk would count as a ride
    return game.Press(), experience() > before;
  });
}

}  // namespace
}  // namespace wiring
