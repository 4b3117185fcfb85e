#include <gtest/gtest.h>

#include "engine/scene/animator.h"
#include "engine/scene/body.h"
#include "engine/scene/curve.h"
#include "engine/scene/maths.h"

using namespace engine;

namespace {

TEST(Maths, RotationsFollowTheWorldsRules) {
  struct Case {
    glm::vec3 euler, looksAlong;
  };
  const Case cases[] = {
      {{0, 90, 0}, {1, 0, 0}},   // yaw turns from north to east
      {{90, 0, 0}, {0, -1, 0}},  // pitch turns downwards
      {{45, 180, 0}, {0, -std::sqrt(.5f), -std::sqrt(.5f)}},
      {{330, 10, 20}, {}},
  };
  for (const auto& [euler, along] : cases) {
    const glm::quat q = FromEuler(euler);
    if (along != glm::vec3(0)) {
      EXPECT_LT(glm::length(q * glm::vec3(0, 0, 1) - along), 1e-5f) << euler.x;
    }
    const glm::quat back = FromEuler(ToEuler(q));
    EXPECT_GT(std::abs(glm::dot(q, back)), .99999f) << euler.x << " " << euler.y;
    const glm::quat look = LookRotation(q * glm::vec3(0, 0, 1), q);
    EXPECT_LT(glm::length(look * glm::vec3(0, 0, 1) - q * glm::vec3(0, 0, 1)), 1e-4f) << euler.x;
  }
  const glm::quat turned = FromEuler({0, 30, 0});
  EXPECT_EQ(LookRotation(glm::vec3(0), turned), turned) << "one's own position is no direction";
  EXPECT_EQ(Normalise(glm::vec3(0)), glm::vec3(0));
  EXPECT_FLOAT_EQ(Lerp(1.f, 2.f, 7.f), 2);
  EXPECT_EQ(RoundHalfEven(2.5f), 2);
}

TEST(Maths, DampingArrivesInTimeAndNeverPasses) {
  float value = 0, velocity = 0;
  for (int frame = 0; frame < 60; ++frame) {
    const float next = SmoothDamp(value, 10, velocity, .3f, 1 / 30.f);
    EXPECT_GE(next, value);
    EXPECT_LE(next, 10);
    value = next;
  }
  EXPECT_NEAR(value, 10, .01);
}

TEST(Curves, AreCubicBetweenTheirKeysAndHeldAtTheEnds) {
  const Curve ramp = Curve::Linear(0, 0, 1, 1), ease = Curve::EaseInOut(0, 0, 4, 10);
  for (const float t : {0.f, .1f, .5f, .9f, 1.f}) EXPECT_FLOAT_EQ(ramp(t), t);
  EXPECT_FLOAT_EQ(ease(-1), 0);
  EXPECT_FLOAT_EQ(ease(2), 5);
  EXPECT_FLOAT_EQ(ease(1), 10 * (3 / 16.f - 2 / 64.f));
  EXPECT_FLOAT_EQ(ease(9), 10);
  EXPECT_EQ(Curve()(1), 0);
}

TEST(Body, MovesAtTheNextFixedStep) {
  Engine engine;
  Object& o = Object::Create("walker");
  Body& body = o.Add<Body>();
  body.MovePosition({1, 2, 3});
  EXPECT_EQ(o.position(), glm::vec3(0));
  engine.Step(.001f);
  EXPECT_EQ(o.position(), glm::vec3(0)) << "no fixed step was due";
  engine.Step(.1f);
  EXPECT_EQ(o.position(), glm::vec3(1, 2, 3));
}

TEST(Animator, FollowsItsParametersAndRewritesThePose) {
  Engine engine;
  const auto plan = std::make_shared<AnimatorPlan>();
  int rounds = 0;
  const auto pose = [](Object& root, float time) { root.SetLocalPosition({time, 0, 0}); };
  plan->clips = {{"Base Layer.Move", 1, true, pose, [&](Object&) { ++rounds; }},
                 {"Base Layer.Open", .5f, false, pose, {}}};
  plan->changes = {{"", "Open", "Base Layer.Open"}, {"Base Layer.Open", "", "Base Layer.Move"}};
  plan->parameters = {{"Open", false}, {"Speed", 0.f}};
  Object& o = Object::Create("box");
  Animator& animator = o.Add<Animator>(plan);
  const auto in = [&](const char* state) { return animator.stateId() == Animator::StateId(state); };

  for (int i = 0; i < 5; ++i) engine.Step(.5f);
  EXPECT_EQ(rounds, 2);
  EXPECT_TRUE(in("Base Layer.Move"));
  animator.SetTrigger("Nobody knows this");
  animator.SetFloat("Speed", 2);
  EXPECT_EQ(animator.GetFloat("Speed"), 2);
  animator.SetTrigger("Open");
  engine.Step(.1f);
  EXPECT_TRUE(in("Base Layer.Open"));
  o.SetLocalPosition({7, 0, 0});
  engine.Step(.1f);
  EXPECT_FLOAT_EQ(o.localPosition().x, .1f);
  for (int i = 0; i < 5; ++i) engine.Step(.1f);
  EXPECT_TRUE(in("Base Layer.Move")) << "the trigger was used up, the clip's end leads back";
}

}  // namespace
