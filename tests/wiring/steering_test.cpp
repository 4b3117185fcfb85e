#include "field/camera/camera_controller.h"
#include "screens/home/home_screen.h"
#include "tests/wiring/on_the_map.h"

// Who walks by the keys.
namespace wiring {
namespace {

struct SteeringTest : OnTheMap {
  SteeringTest() { Pass(3); }

  void Pass(float seconds) {
    for (; seconds > 0; seconds -= WholeGame::kFrame) game.engine.Step(WholeGame::kFrame);
  }
  glm::vec3 figure() const { return field::PlayerFigure(*game.map)->position(); }
  field::CameraController& rig() const { return *game.map->rig; }
};

// The frames of a busy machine.
TEST_F(SteeringTest, AKeyMovesTheFigureAtOnceAndEvenlyAndTheViewSoftly) {
  constexpr float kFrames[] = {.016f, .033f, .05f, .033f, .016f, .016f, .5f, .05f};
  game.steering = {.direction = {0, 1}};
  float view = 0, pace = 0;  // units a second
  const auto step = [&](float seconds) {
    const glm::vec3 from = figure(), seen = rig().root().position();
    game.engine.Step(seconds);
    view = (rig().root().position().z - seen.z) / seconds;
    return (figure().z - from.z) / seconds;
  };
  for (float time = 0; time < 4;) {
    const float before = view;
    for (const float seconds : kFrames) {
      const float speed = step(seconds);
      if (pace == 0) pace = speed;
      EXPECT_NEAR(speed, engine::Walker::kPace, .1f);
      EXPECT_NEAR(speed, pace, pace * .08f) << "after " << time << " s";  // whole milliseconds
      EXPECT_GT(view, 0);
      if (time > 2) EXPECT_NEAR(view, pace, pace * .08f) << "after " << time << " s";
      time += seconds;
    }
    EXPECT_GE(view, before * .95f);
  }
  game.steering = {};
  for (int frame = 0; frame < 30; ++frame) {
    EXPECT_EQ(step(WholeGame::kFrame), 0);
    EXPECT_GE(view, 0) << "slides back";
  }
}

TEST_F(SteeringTest, SettingOffBringsTheMapBackToThePlayer) {
  const struct {
    const char* name;
    screens::FieldMode mode;
    int zoomLevel;
    bool isWalking, comesBack;
  } cases[] = {{"in the street", screens::FieldMode::Normal, field::ZoomLevel_InitIndex, false, true},
               {"from afar", screens::FieldMode::Normal, 4, false, true},
               {"on the way", screens::FieldMode::Normal, field::ZoomLevel_InitIndex, true, false},
               {"for a block to paint", screens::FieldMode::Remote, 8, false, false}};
  auto& home = *game.flow().object().GetInChildren<screens::HomeScreen>();
  const auto whenCalm = [&] {  // the first steps lead to the next rank, which is celebrated
    int calm = 0;              // frames
    game.RunUntil([&] {
      game.Press();
      calm = home.isBusy() ? 0 : calm + 1;
      return calm > 30;
    });
  };
  for (const auto& c : cases) {
    game.steering = {};
    whenCalm();
    home.SetFieldMode(c.mode);
    rig().zoom().SetZoomLevelIndex(c.zoomLevel);
    game.steering.direction = {c.isWalking ? 1 : 0, 0};
    Pass(1);
    whenCalm();
    rig().target().SetRootAmount(figure() + glm::vec3(400, 0, 0), false);
    Pass(.5f);
    game.steering.direction = {1, 0};
    Pass(.2f);
    EXPECT_EQ(rig().target().isLookAtMode(), c.comesBack) << c.name;
    home.SetFieldMode(screens::FieldMode::Normal);
  }
}

}  // namespace
}  // namespace wiring
