#include <cstdlib>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"
#include "field/blocks/city_block.h"
#include "field/camera/camera_controller.h"
#include "field/city/city_block_manager.h"
#include "field/city/city_block_selection.h"
#include "screens/home/home_camera.h"
#include "screens/home/home_screen.h"
#include "server/player.h"
#include "state/game/session/walking_points.h"
#include "state/game/session/wallet.h"
#include "tests/support/rounds.h"
#include "tests/wiring/lessons.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/use_walk_stone_dialog.h"

// Tests what happens if the player does something on the map while the previous action is still running.
namespace wiring {
namespace {

using engine::MouseEvent;
using screens::FieldMode;

struct HastyPlayerTest : OnTheMap {
  HastyPlayerTest() {
    ChangeOnServer([](server::Call& call) {
      call.player().experience = 90'000;  // so that no new rank interrupts the test
      server::AddPoints(call, 10'000);
    });
    game.state->work.GetPlayer(nullptr);
    game.RunUntil(PutOffLessons);
    RunUntilMap();
  }

  screens::HomeScreen& home() const { return *game.flow().object().GetInChildren<screens::HomeScreen>(); }
  field::CameraController& rig() const { return *game.map->rig; }
  std::int64_t points() const { return game.state->work.walkingPoints().current(); }
  glm::vec3 middle() const { return rig().root().position() + rig().target().rootRelativePosition(); }

  void Frames(int count = 1) {
    while (count-- > 0) game.engine.Step(game.kFrame);
  }
  // Moves the camera to the player, with the given mode and zoom level.
  void Begin(FieldMode mode, int zoomLevel) {
    RunUntilMap();
    home().SetFieldMode(FieldMode::Normal);
    home().camera().TakeToPlayer();
    home().SetFieldMode(mode);
    rig().zoom().SetZoomLevelIndex(zoomLevel);
    rig().turning().SetPivotAngle({45, 0});
    Frames(60);
  }

  void Mouse(MouseEvent::Kind kind, glm::vec2 at, int button) {
    game.input.Inject(MouseEvent{kind, at, button});
    Frames();
  }
  void Click(glm::vec2 at, int button = 1) {
    Mouse(MouseEvent::Press, at, button);
    Mouse(MouseEvent::Release, at, button);
  }
  void Click(const char* button) {
    const auto corners = engine::RectOf(ButtonOfScreen(button).object()).corners();
    Click((corners[0] + corners[2]) / 2.f);
  }
  void Drag(glm::vec2 way, int frames, int button = 1) {
    Mouse(MouseEvent::Press, kFree, button);
    for (int frame = 1; frame < frames; ++frame)
      Mouse(MouseEvent::Move, kFree + way * (static_cast<float>(frame) / frames), button == 1 ? 1 : 0);
    Mouse(MouseEvent::Release, kFree + way, button);
  }

  // Returns a place on the screen where a click paints a block for points.
  std::optional<glm::vec2> PlaceToPaint() const {
    std::optional<glm::vec2> found;
    game.map->city->ForEachBlock([&](const field::CityBlock& block) {
      if (!home().m_Home->m_RemotePrices->IsShownOn(block.uniqId())) return;
      if (game.map->city->selection().IsInCircle(block.uniqId())) return;
      const glm::vec2 at(engine::Camera::Main()->WorldToScreen(block.position()));
      const auto hit = engine::EventSystem::Find()->HitAt(at);
      if (hit && !hit->onCanvas && hit->object->name.starts_with("CityBlock:" + block.uniqId())) found = at;
    });
    return found;
  }
  bool IsPainting() const {
    bool isPainting = false;
    game.map->city->ForEachBlock([&](const auto& block) { isPainting |= !block.canCommunicate(); });
    return isPainting;
  }

  static constexpr glm::vec2 kFree{200, 470};  // a place without controls
};

TEST_F(HastyPlayerTest, APressThatStopsTheMapBuysNothing) {
  constexpr int kRight = 3;
  Begin(FieldMode::Remote, 6);
  float up = 60;
  for (const int button : {1, kRight}) {
    for (int wait = 0; wait <= 30; wait += 3) {
      Drag({0, up = -up}, 2, button);
      Frames(wait);
      const auto at = PlaceToPaint();
      if (!at) continue;
      Click(*at);
      EXPECT_FALSE(IsPainting()) << "after " << wait << " frames";
      Frames(10);
    }
  }
  Frames(30);
  std::optional<glm::vec2> at;
  game.RunUntil([&] { return (at = PlaceToPaint()).has_value(); });
  const auto before = points();
  Click(*at);
  EXPECT_TRUE(IsPainting()) << "the map stands";
  game.RunUntil([&] { return points() < before; });
}

// The offer of walking points opens under the next tap. It waits until the player has seen it.
TEST_F(HastyPlayerTest, WhoPaintsWithQuickTapsSpendsNoWalkStones) {
  ChangeOnServer([](server::Call& call) {
    server::AddPoints(call, -call.player().points);
    call.player().free_stones = 1000;
  });
  game.state->work.GetPlayer(nullptr);
  game.state->work.GetWalkStone(nullptr);
  const auto stones = [this] { return game.state->work.wallet().walkStone(); };
  game.RunUntil([&] { return points() < 10 && stones() == 1000; });
  Begin(FieldMode::Remote, 6);
  std::optional<glm::vec2> at;
  game.RunUntil([&] { return (at = PlaceToPaint()).has_value(); });
  Click(*at);
  Frames();
  const auto offers = game.InWindows<ui::UseWalkStoneDialog>();
  ASSERT_THAT(offers, testing::SizeIs(1));
  const auto corners = engine::RectOf(*offers[0]->m_UseButton).corners();
  const glm::vec2 use = (corners[0] + corners[2]) / 2.f;
  for (int tap = 0; tap < 15; ++tap) {
    Click(use);
    Frames(18 - tap);  // a tap every 0.6 seconds, then faster and faster
  }
  EXPECT_EQ(stones(), 1000);
  Frames(25);
  Click(use);
  game.RunUntil([&] { return stones() < 1000; });
}

// While the camera flies back to the player, a tap could hit a region below it. It must not lead there.
TEST_F(HastyPlayerTest, ATapOnTheWayToTheStreetLeadsNowhereElse) {
  for (int wait = 0; wait <= 40; wait += 4) {
    Begin(FieldMode::Normal, field::kFarthestZoom);
    Click("ButtonCameraReset");
    Frames(wait);
    Click(kFree);
    Frames(60);
    EXPECT_LT(glm::distance(middle(), field::PlayerFigure(*game.map)->position()), 50) << wait;
  }
}

// Tests each pair of actions in quick succession. Afterwards, the map must respond as usual. Each pair has
// another pause in between, and each round other pauses.
TEST_F(HastyPlayerTest, WhateverWasDoneTheNextDragIsADrag) {
  constexpr int kRight = 3, kStreet = 9;
  const auto wheel = [&](float notches) {
    Mouse(MouseEvent::Move, kFree, 0);
    game.input.Inject(engine::WheelEvent{notches});
    Frames();
  };
  const struct {
    const char* name;
    std::function<void()> play;
    std::optional<int> levels;  // zoom levels by which the action moves closer; none if it may lead elsewhere
  } actions[] = {{"a click", [&] { Click(kFree); }, 0},
                 {"a flick", [&] { Drag({0, -60}, 3, kRight); }, 0},
                 {"a turn", [&] { Drag({60, 0}, 3); }, 0},
                 {"the wheel", [&] { wheel(1); }, std::nullopt},
                 {"plus", [&] { Click("ButtonZoomIn"); }, 1},
                 {"minus", [&] { Click("ButtonZoomOut"); }, -1},
                 {"north up", [&] { Click("ButtonCompass"); }, 0},
                 {"back to the player", [&] { Click("ButtonCameraReset"); }, std::nullopt},
                 {"a step",
                  [&] {
                    game.steering = {.direction = {1, 0}};
                    Frames(5);
                    game.steering = {};
                  },
                  0}};
  Begin(FieldMode::Normal, kStreet);
  PlayRounds(1, [&](int round) {
    int pair = 0;
    for (const auto& first : actions) {
      for (const auto& second : actions) {
        const int pause = (++pair * 7 + round - 1) % 30;
        SCOPED_TRACE(std::string(first.name) + ", then " + second.name + " after " + std::to_string(pause));
        if (!game.IsOpen("Home") || home().isBusy()) RunUntilMap();  // a box or message may have interrupted
        home().camera().TakeToPlayer();
        rig().zoom().SetZoomLevelIndex(kStreet);
        rig().turning().SetPivotAngle({45, 0});
        Frames(30);
        first.play();
        Frames(pause);
        second.play();
        Frames(75);
        if (!game.IsOpen("Home") || home().isBusy()) continue;
        if (first.levels && second.levels)
          EXPECT_EQ(rig().zoom().zoomLevelIndex(), kStreet + *first.levels + *second.levels);
        const glm::vec3 place = middle();
        const glm::vec2 angle = rig().turning().GetPivotAngle();
        const bool isFromAbove = angle.x > 80;
        Drag({80, 0}, 8);
        Frames(15);
        EXPECT_EQ(glm::distance(middle(), place) > 1, isFromAbove);
        EXPECT_EQ(std::abs(rig().turning().GetPivotAngle().y - angle.y) > 2, !isFromAbove);
      }
    }
  });
}

}  // namespace
}  // namespace wiring
