#include "field/player/head_look.h"

#include <gtest/gtest.h>

#include "engine/scene/engine.h"
#include "engine/scene/maths.h"

namespace field {

namespace {

TEST(HeadLook, TheNeckFollowsWhatTheEyesCannotReach) {
  engine::Engine engine;
  engine::Object& root = engine::Object::Create("root");
  root.SetLocalRotation(engine::FromEuler({0, 40, 0}));
  engine::Object& neck = engine::Object::Create("neck", &root);
  engine::Object& head = engine::Object::Create("head", &neck);
  const struct {
    float side, bend;  // degrees
  } cases[] = {{0, 0}, {25, 0}, {90, 60}, {-90, -60}, {170, 70}};
  for (const auto& c : cases) {
    HeadLook look(root, neck, head);
    const glm::vec3 target = engine::FromEuler({0, 40 + c.side, 0}) * glm::vec3(0, 0, 50);
    for (int frame = 0; frame < 120; ++frame) {
      neck.SetLocalRotation({1, 0, 0, 0});  // resets the neck, as the animator does in each frame
      head.SetLocalRotation({1, 0, 0, 0});
      look.Update(target, 1 / 30.f);
    }
    EXPECT_NEAR(engine::DeltaAngle(40, engine::ToEuler(head.rotation()).y), c.bend, 1) << c.side;
    EXPECT_NEAR(engine::DeltaAngle(40, engine::ToEuler(neck.rotation()).y), c.bend / 2, 1) << c.side;
  }
}

}  // namespace

}  // namespace field
