#include "engine/canvas/selectable.h"
#include "engine/render/camera.h"
#include "tests/engine/canvas/canvas_test.h"
#include "ui/gestures/repeat_trigger.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/gestures/viewport.h"

using namespace ui;
using namespace engine;
using testing::ElementsAre;

namespace {

class TouchTest : public CanvasTest {
 protected:
  TouchTest() : element(Make("element", {{0, 0}, {400, 600}}).object()) {}
  auto Note(const char* what) {
    return [this, what](auto&&...) { calls.push_back(what); };
  }
  void Wait(float seconds) {
    for (float t = 0; t < seconds - .001f; t += .05f) engine.Step(.05f);
  }

  Object& element;
  std::vector<std::string> calls;
};

TEST_F(TouchTest, TellsClicksDragsAndLongTapsApart) {
  auto& touch = element.Add<TouchReceiver>();
  touch.onClick.Add(Note("click"));
  touch.onBeginDrag.Add(Note("begin"));
  touch.onDrag.Add(Note("drag"));
  touch.onEndDrag.Add(Note("end"));
  touch.onBeginLongTap.Add(Note("long"));
  touch.onEndLongTap.Add(Note("let go"));

  struct {
    float held;
    std::vector<glm::vec2> moves;
    std::vector<std::string> calls;
  } const cases[] = {
      {0, {}, {"click"}},
      {.4f, {{9, 0}}, {"click"}},
      {0, {{10, 0}}, {"begin", "end"}},
      {0, {{10, 0}, {5, 0}, {20, 0}}, {"begin", "drag", "end"}},
      {.6f, {}, {"long", "let go"}},
      {.6f, {{9, 0}}, {"long", "let go"}},
  };
  for (const auto& c : cases) {
    calls.clear();
    const glm::vec2 from(100, 100);
    glm::vec2 at = from;
    Press(at);
    Wait(c.held);
    for (const glm::vec2 move : c.moves) Press(at = from + move);
    Release(at);
    EXPECT_EQ(calls, c.calls);
  }

  calls.clear();
  Press({100, 100});
  Wait(.6f);
  Press({120, 100});
  EXPECT_THAT(calls, ElementsAre("long")) << "a long tap holds off the drag";
}

TEST_F(TouchTest, ASlowClickIsNotLost) {
  auto& touch = element.Add<TouchReceiver>();
  touch.onClick.Add(Note("click"));
  const auto hold = [&] {
    calls.clear();
    Press({100, 100});
    Wait(2);
    const auto held = calls;
    Release({100, 100});
    return std::pair(held, calls);
  };
  using Calls = std::vector<std::string>;
  EXPECT_EQ(hold(), std::pair(Calls{}, Calls{"click"})) << "nobody asked for long taps";
  touch.AddOpen([this] { calls.push_back("open"); });
  EXPECT_EQ(hold(), std::pair(Calls{"open"}, Calls{"open"})) << "while it is held, and once";
}

TEST_F(TouchTest, AHiddenElementForgetsItsPress) {
  auto& touch = element.Add<TouchReceiver>();
  touch.onBeginLongTap.Add(Note("long"));
  auto& repeat = element.Add<RepeatTrigger>();
  repeat.onRepeatEvent.Add(Note("repeat"));
  Press({100, 100});
  element.SetActive(false);
  Release({100, 100});
  element.SetActive(true);
  Wait(2);
  EXPECT_THAT(calls, ElementsAre());
}

TEST_F(TouchTest, RepeatsWhileHeld) {
  auto& repeat = element.Add<RepeatTrigger>();
  int fired = 0;
  repeat.onRepeatEvent.Add([&](Object&) { ++fired; });
  const auto hold = [&](float seconds) {
    fired = 0;
    Press({100, 100});
    Wait(seconds);
    Release({100, 100});
    return fired;
  };
  EXPECT_EQ(hold(.3f), 1) << "once, at the end";
  EXPECT_EQ(hold(.75f), 3) << "after 0.5, 0.6 and 0.7 seconds";
  const int steady = hold(2);
  repeat.m_CurveSpeed = 1;
  repeat.m_IntervalSpeed = .05f;
  EXPECT_GT(hold(2), steady + 3) << "faster and faster";
}

TEST_F(TouchTest, AHeldButtonIsClickedOnAndOn) {
  auto& button = element.Add<Button>();
  button.onClick.Add(Note("click"));
  RepeatWhileHeld(button, .2f);
  for (const auto& [seconds, clicks] : {std::pair(.3f, 1), {.75f, 2}}) {
    calls.clear();
    Press({100, 100});
    Wait(seconds);
    Release({100, 100});
    EXPECT_EQ(calls.size(), clicks) << seconds;
  }
  calls.clear();
  button.SetInteractable(false);
  Press({100, 100});
  Wait(1);
  EXPECT_THAT(calls, ElementsAre());
}

TEST_F(TouchTest, ACameraDrawsIntoItsRegionAlone) {
  Camera& camera = Object::Create("camera", root.get()).Add<Camera>();
  auto& viewport = camera.object().Add<Viewport>();
  viewport.m_FullSize = 2;
  viewport.m_Region = RectOf(Make("region", {{100, 150}, {300, 450}}).object());
  engine.Step(0);
  EXPECT_EQ(camera.viewport, glm::vec4(.25f, .25f, .5f, .5f));
  EXPECT_FLOAT_EQ(camera.orthographicSize, 1);
  Destroy(viewport);
  engine.Step(0);
  EXPECT_EQ(camera.viewport, glm::vec4(0, 0, 1, 1));
}

}  // namespace
