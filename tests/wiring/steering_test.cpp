#include "field/camera/camera_controller.h"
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

}  // namespace
}  // namespace wiring
