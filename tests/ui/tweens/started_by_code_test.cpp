/*
 * Checks motions that code starts with a call instead of finding them set up on an object: tweens
 * of scale and colour, a spring and a shake. Each test starts one, steps the engine by known times
 * and looks at the value it moves. Besides the path, they check how a motion ends: callbacks come
 * once, and places are exact at rest.
 */
#include "tests/engine/canvas/canvas_test.h"
#include "ui/tweens/spring_position.h"
#include "ui/tweens/transform_shake.h"
#include "ui/tweens/tweener.h"

using namespace ui;
using namespace engine;

namespace {

using StartedByCode = CanvasTest;

TEST_F(StartedByCode, TweensGoWithTheirEnd) {
  Object& star = Object::Create("star", root.get());
  int ends = 0;
  // From 1 to 3 in one second, twice over, after half a second of waiting.
  ui::TweenerExtensions::TweenScaleXYZ(star, 1, 3,
                                       {.duration = 1, .delay = .5f, .loops = 2, .onEnd = [&] { ++ends; }});
  engine.Step(.25f);
  EXPECT_EQ(star.localScale().x, 1);
  engine.Step(.25f);
  engine.Step(.25f);
  // The step that ended the delay already moved by .25, so this one reaches the middle: 1 + 2 * .5
  // = 2.
  EXPECT_FLOAT_EQ(star.localScale().x, 2);
  star.SetActive(false);
  engine.Step(5);
  star.SetActive(true);
  engine.Step(.25f);
  EXPECT_FLOAT_EQ(star.localScale().x, 2.5f) << "time stands still for what nobody sees";
  // The first loop has .25 s left and the second takes 1 s. The delay is not repeated, so 1.5 s
  // are enough.
  for (int i = 0; i < 5; ++i) engine.Step(.3f);
  EXPECT_EQ(star.localScale().x, 3);
  EXPECT_EQ(ends, 1);
  // The component removes itself after its last loop.
  EXPECT_EQ(star.Get<TweenScale>(), nullptr);

  ui::TweenerExtensions::TweenScaleXYZ(star, 0, 1, {.onEnd = [&] { ++ends; }});
  // A tween that goes with its object must not report an end.
  Destroy(star);
  engine.Step(5);
  EXPECT_EQ(ends, 1);
}

TEST_F(StartedByCode, OnlyColoursThatAMaterialHasChange) {
  const auto material = std::make_shared<Material>();
  material->values.Set(ValueId("_Color"), glm::vec4(1));
  ui::TweenerExtensions::TweenColor(material, *root, Colour(0), Colour(1),
                                    {.duration = 1, .curve = ui::TweenerExtensions::EasingType::Sin_Out});
  ui::TweenerExtensions::TweenColor(material, *root, Colour(0), Colour(1), {}, "_Rim");
  engine.Step(1 / 3.f);
  // After a third of the time the curve gives sin(90° / 3) = .5.
  EXPECT_NEAR(std::get<glm::vec4>(*material->values.Find(ValueId("_Color"))).r, .5f, .002f);
  // A value the material lacks is not added by the tween.
  EXPECT_EQ(material->values.Find(ValueId("_Rim")), nullptr);
}

TEST_F(StartedByCode, ASpringTurnsToANewPlaceAndRestsThere) {
  Rect& rect = Make("rect", {{0, 0}, {10, 10}}).rect();
  int arrivals = 0;
  auto& spring = SpringPosition::Begin(rect.object(), {100, 0, 0}, {.onFinish = [&] { ++arrivals; }});
  Frame(2);
  EXPECT_GT(rect.anchoredPosition().x, 20);
  // The same object keeps one spring: a second call gives it a new target instead of adding a
  // rival that pulls elsewhere.
  EXPECT_EQ(&SpringPosition::Begin(rect.object(), {0, 50, 0}), &spring);
  Frame(40);
  // Compared exactly, so the spring must settle on its target and not merely come near.
  EXPECT_EQ(rect.anchoredPosition(), glm::vec2(0, 50));
  // One arrival in all, although the spring was turned round on its way.
  EXPECT_EQ(arrivals, 1);
  EXPECT_FALSE(spring.enabled());
}

TEST_F(StartedByCode, WhatIsShakenComesToRestWhereItWas) {
  Rect& rect = Make("rect", {{0, 0}, {10, 10}}).rect();
  rect.SetAnchoredPosition(glm::vec2(50, 20));
  auto& shake = rect.object().Add<TransformShake>();
  shake.m_TimeSeconds = 1;
  shake.m_TimeInterval = .04f;
  Frame();
  shake.Shake();
  float side = 0, first = 0, second = 0;  // first, second: largest distance in each half of the time
  for (int i = 0; i < 20; ++i) {
    // Longer than m_TimeInterval, so there is a new offset in each step.
    engine.Step(.05f);
    const float way = rect.anchoredPosition().x - 50;
    // Two offsets in a row may not have the same sign; their product would be above zero.
    EXPECT_LE(side * way, 0) << "from one side to the other";
    side = way;
    (i < 10 ? first : second) = std::max(i < 10 ? first : second, std::abs(way));
  }
  EXPECT_GT(first, second);
  shake.Shake();
  engine.Step(.05f);
  // Begins while the rect is displaced. Were that place taken for the place of rest, the rect
  // would not return to (50, 20).
  shake.Shake();
  engine.Step(.5f);
  engine.Step(.6f);
  EXPECT_EQ(rect.anchoredPosition(), glm::vec2(50, 20));
}

}  // namespace
