#include "field/camera/camera_controller.h"
#include "tests/wiring/on_the_map.h"

namespace wiring {
namespace {

struct MapViews : OnTheMap {
  field::CameraController& rig() const { return *game.map->rig; }
  void Frames(int count) {
    while (count-- > 0) game.engine.Step(game.kFrame);
  }
};

TEST_F(MapViews, FromAfarTheMapLiesFlatWithNorthUpAlsoIfItTurnsWithThePlayer) {
  ButtonOfScreen("ButtonGyro").Click();
  game.steering = {.direction = {-1, 0}};
  Frames(40);
  game.steering = {};
  rig().zoom().SetZoomLevelIndex(4);
  Frames(150);
  EXPECT_NEAR(rig().turning().GetPivotAngle().x, 90, .1);
  EXPECT_NEAR(std::remainder(rig().turning().GetPivotAngle().y, 360), 0, .1);
}

}  // namespace
}  // namespace wiring
