#include <gmock/gmock.h>

#include "engine/canvas/ui.h"
#include "engine/render/camera.h"
#include "engine/render/screen.h"
#include "engine/scene/maths.h"
#include "field/world/look_points.h"
#include "field/world/world_ground.h"

using namespace field;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr glm::vec2 kMiddle{200, 300};

// A camera that looks straight down from 100 units above the ground.
class GroundTaps : public testing::Test {
 protected:
  GroundTaps() {
    engine::Screen::SetSize({400, 600});
    camera.isMain = true;
    camera.object().SetPosition({30, 100, 40});
    camera.object().SetRotation(engine::FromEuler({90, 0, 0}));
    ground.AddListener(ground, [this](const glm::vec3& at) { taps.push_back(glm::round(at)); });
  }
  void Swipe(std::initializer_list<glm::vec2> way) {
    for (const glm::vec2& at : way) ui.events.Feed({.id = 1, .position = at, .pressed = true});
    ui.events.Feed({.id = 1, .position = *(way.end() - 1), .pressed = false});
  }

  engine::Engine engine;
  engine::Ui ui;
  engine::Camera& camera = engine::Object::Create("camera").Add<engine::Camera>();
  WorldGround& ground = engine::Object::Create("ground").Add<WorldGround>();
  std::vector<glm::vec3> taps;
};

struct Box : engine::Component, ILookPoint {
  Box(std::string name, glm::vec3 at) : m_Name(std::move(name)), m_At(at) {}
  std::string name() const override { return m_Name; }
  glm::vec3 lookPosition() const override { return m_At; }
  std::string m_Name;
  glm::vec3 m_At;
};

}  // namespace

TEST_F(GroundTaps, TellTheirPlaceInTheWorld) {
  Swipe({kMiddle});
  EXPECT_THAT(taps, ElementsAre(glm::vec3(30, 0, 40)));
}

TEST_F(GroundTaps, AreNotDrags) {
  Swipe({kMiddle, kMiddle + glm::vec2(0, 9)});
  EXPECT_EQ(taps.size(), 1);
  Swipe({kMiddle, kMiddle + glm::vec2(10, 0), kMiddle});
  EXPECT_EQ(taps.size(), 1);
  Swipe({kMiddle});
  EXPECT_EQ(taps.size(), 2);
}

// A drag that ends outside the ground sends no click. The next tap must count all the same.
TEST_F(GroundTaps, FollowADragThatEndedElsewhere) {
  engine::Object& wall = engine::Object::Create("wall");
  const auto cast = ui.events.AddFieldCast(0, [&](glm::vec2 screen) -> std::optional<engine::Hit> {
    if (screen.x < 300) return std::nullopt;
    return engine::Hit{.object = wall};
  });
  Swipe({kMiddle, {350, 300}});
  EXPECT_THAT(taps, IsEmpty());
  Swipe({kMiddle});
  EXPECT_EQ(taps.size(), 1);
}

TEST_F(GroundTaps, DoNotHitTheSky) {
  camera.object().SetRotation(engine::FromEuler({0, 0, 0}));
  EXPECT_FALSE(WorldGround::GetWorldPosition({200, 500}));
  EXPECT_TRUE(WorldGround::GetWorldPosition({200, 100}));
  Swipe({{200, 500}});
  EXPECT_THAT(taps, IsEmpty());
}

TEST(LookPoints, AnswerTheNearestInReach) {
  engine::Engine engine;
  engine::Object& object = engine::Object::Create("points");
  LookPointManager& points = object.Add<LookPointManager>();
  EXPECT_FALSE(points.GetLookPoint({0, 0, 0}, 100));

  Box& near = object.Add<Box>("near", glm::vec3(0, 0, 20));
  points.AddLookPoint(object.Add<Box>("far", glm::vec3(90, 0, 0)));
  points.AddLookPoint(near);
  points.AddLookPoint(object.Add<Box>("near", glm::vec3(1, 0, 0)));
  EXPECT_EQ(points.GetLookPoint({0, 0, 0}, 100), near.m_At) << "the first one of a name stays";
  EXPECT_FALSE(points.GetLookPoint({0, 0, 0}, 10));
  points.RemoveLookPoint(near);
  EXPECT_EQ(points.GetLookPoint({0, 0, 0}, 100), glm::vec3(90, 0, 0));
}
