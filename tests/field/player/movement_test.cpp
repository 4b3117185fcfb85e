#include <gmock/gmock.h>

#include "engine/render/camera.h"
#include "engine/render/ribbon.h"
#include "engine/scene/maths.h"
#include "field/player/player_circle.h"
#include "field/player/rigidbody_controller.h"

namespace field {

namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

struct Walker : RigidbodyController {
  void SetBriskness(float ratio) override { briskness = ratio; }
  float briskness = 0;
};

class Movement : public testing::Test {
 protected:
  void Pass(float seconds) {
    for (int i = 0; i < std::lround(seconds * 30); ++i) engine.Step(1 / 30.f);
  }
  engine::Engine engine;
  engine::Object& object = engine::Object::Create("walker");
  Walker& walker = object.Add<Walker>();
};

TEST_F(Movement, StartsAndStopsSoftly) {
  walker.Move({10, 0, 0}, 4.f);
  Pass(.5f);
  EXPECT_NEAR(walker.briskness, .5f, .02f);
  EXPECT_LT(walker.position().x, 1.f);
  Pass(1.5f);
  EXPECT_NEAR(walker.position().x, 5, .1f) << "half of the way in half of the time";
  EXPECT_FLOAT_EQ(walker.briskness, 1);
  EXPECT_GT(walker.speedKPH(), 9);
  EXPECT_NEAR(object.forward().x, 1, .01f);
  Pass(2.1f);
  EXPECT_EQ(walker.position(), glm::vec3(10, 0, 0));
  EXPECT_FALSE(walker.isMoving());
  EXPECT_EQ(walker.briskness, 0);
  Pass(.1f);
  EXPECT_EQ(walker.speedKPH(), 0);
}

TEST_F(Movement, IsThereAtOnceInNoTime) {
  walker.Move({0, 0, -50}, 0.f);
  Pass(.1f);
  EXPECT_EQ(walker.position(), glm::vec3(0, 0, -50));
  EXPECT_FALSE(walker.isMoving());
}

TEST_F(Movement, TurnsToTheEndBeforeItsLastLook) {
  const glm::quat south = engine::FromEuler({0, 180, 0});
  walker.Move({10, 0, 0}, south, 2);
  Pass(1.9f);
  EXPECT_NEAR(object.forward().x, 1, .01f);
  Pass(2);
  EXPECT_NEAR(object.forward().z, -1, .01f);
}

// The origin of the world may move at any moment. The way on the ground stays the same.
TEST_F(Movement, FollowsTheWorld) {
  const glm::vec3 shift(-700, 0, 300);
  walker.Move({10, 0, 0}, 4.f);
  Pass(2);
  const glm::vec3 before = walker.position();
  walker.OnResetPosition(shift);
  EXPECT_EQ(walker.position(), before + shift);
  Pass(.1f);
  EXPECT_LT(walker.speedKPH(), 20) << "the shift is no run";
  Pass(2);
  EXPECT_NEAR(glm::distance(walker.position(), glm::vec3(10, 0, 0) + shift), 0, .001f);
  walker.OnResetPosition(-shift);
  Pass(.1f);
  EXPECT_NEAR(glm::distance(walker.position(), {10, 0, 0}), 0, .001f);
}

TEST_F(Movement, TheCircleGoesFromSizeToSize) {
  PlayerCircle& circle = object.Add<PlayerCircle>();
  const auto frames = [&](int count) {
    std::vector<float> radii;
    for (int i = 0; i < count; ++i) {
      engine.Step(1 / 30.f);
      radii.push_back(circle.radius());
      EXPECT_EQ(object.localScale(), glm::vec3(circle.radius()));
    }
    return radii;
  };
  const auto are = [](std::vector<float> radii) { return Pointwise(FloatNear(.001f), radii); };
  circle.SetPlayerCircleRadius(40, false);
  EXPECT_THAT(frames(2), are({40, 40}));
  circle.SetPlayerCircleRadius(9, true);
  EXPECT_THAT(frames(10), are({25, 10, 1, 2, 3.2f, 4.6f, 6.2f, 8, 9, 9}));

  circle.SetPlayerRangePaintCircle(12);
  EXPECT_THAT(frames(4), are({10, 11.2f, 12, 12}));
  circle.SetPlayerCircleRadius(9, true);  // sets the normal radius, which waits for the range paint to end
  EXPECT_THAT(frames(1), are({12}));
  circle.EndPlayerRangePaintCircle();
  EXPECT_THAT(frames(2), are({9, 9}));
  circle.SetPlayerRangePaintCircle(12);
  circle.EndPlayerRangePaintCircle();  // the range paint ends before the circle has grown
  EXPECT_THAT(frames(5), are({10, 11.2f, 12, 9, 9}));

  circle.SetPlayerCircleRadius(40, true);
  engine.Step(3 / 30.f);
  EXPECT_NEAR(circle.radius(), 3.2f, .001f) << "as fast on a slow machine";
}

TEST_F(Movement, FromAfarTheColouredRimOfTheCircleHasNoGaps) {
  PlayerCircle& circle = object.Add<PlayerCircle>();
  circle.SetPlayerCircleRadius(30, false);
  circle.SetAutoPaint(true);
  engine::Camera& camera = engine::Object::Create("eye").Add<engine::Camera>();
  camera.isMain = true;
  const auto& rim = *object.GetInChildren<engine::LineView>(true);
  const float lines = 480 / std::tan(glm::radians(camera.fieldOfView) / 2);  // at a distance of one unit
  int seen = 0;
  for (float height = 20; height < 5000; height *= 1.2f) {
    camera.object().SetPosition({0, height, 0});
    engine.Step(1 / 30.f);
    if (!rim.object().activeInHierarchy()) continue;
    ++seen;
    EXPECT_GT(rim.startWidth / height * lines, 2) << "lines of the picture, from " << height;
  }
  EXPECT_GT(seen, 5);
}

}  // namespace

}  // namespace field
