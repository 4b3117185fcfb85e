#include <gmock/gmock.h>

#include <glm/trigonometric.hpp>

#include "tests/support/log_guard.h"
#include "ui/gestures/double_click_recognizer.h"
#include "ui/gestures/map_control_recognizer.h"

using namespace ui;
using engine::Input;
using engine::TouchEvent;
using testing::SizeIs;

namespace {

// Frames take a tenth of a second. The screen has 40 pixels per centimetre.
class RecognizerTest : public testing::Test {
 protected:
  RecognizerTest() { input.SetScreen({.pixelsPerCentimetre = 40}); }

  void Touch(TouchEvent::Kind kind, int id, glm::vec2 at) { input.Inject(TouchEvent{kind, id, at}); }
  void Frames(int count = 1) {
    while (count-- > 0) engine.Step(.1f);
  }

  engine::Engine engine;
  Input input{engine};
};

class MapControlTest : public RecognizerTest {
 protected:
  MapControlTest() : recognizer(engine::Object::Create("map").Add<MapControlRecognizer>()) {
    recognizer.onMapControl.Add([this](const MapControlGesture& g) { gestures.push_back(g); });
  }
  // Puts both fingers down, 200 pixels apart.
  void Hold() {
    Touch(TouchEvent::Press, 1, a);
    Touch(TouchEvent::Press, 2, b);
    Frames(2);
  }
  void Move(glm::vec2 by1, glm::vec2 by2) {
    Touch(TouchEvent::Move, 1, a += by1);
    Touch(TouchEvent::Move, 2, b += by2);
    Frames();
  }
  void Turn(float degrees) {
    const float r = glm::radians(degrees);
    const glm::vec2 arm = (b - a) * .5f;
    const glm::vec2 turned(arm.x * std::cos(r) - arm.y * std::sin(r),
                           arm.x * std::sin(r) + arm.y * std::cos(r));
    Move(arm - turned, turned - arm);
  }

  MapControlRecognizer& recognizer;
  std::vector<MapControlGesture> gestures;
  glm::vec2 a{100, 300}, b{300, 300};
};

TEST_F(MapControlTest, BeginsOnlyWithAClearMovement) {
  struct {
    const char* name;
    glm::vec2 first, second;  // movement of each finger
    bool begins;
  } const cases[] = {
      {"rest", {0, 0}, {0, 0}, false},    {"drag too short", {0, -9}, {0, -9}, false},
      {"drag", {0, -10}, {0, -10}, true}, {"one finger only", {0, 0}, {50, 0}, false},
      {"pinch", {-1, 0}, {1, 0}, true},   {"twist too small", {0, 1.5f}, {0, 0}, false},
      {"twist", {0, 4}, {0, 0}, true},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    gestures.clear();
    Hold();
    Move(c.first, c.second);
    Frames();
    EXPECT_THAT(gestures, SizeIs(c.begins));
    Touch(TouchEvent::Release, 1, a);
    Touch(TouchEvent::Release, 2, b);
    Frames(2);
    a = {100, 300}, b = {300, 300};
  }
}

TEST_F(MapControlTest, TellsDragPinchAndTwistOfEachFrame) {
  Hold();
  Move({0, 20}, {0, 20});
  Move({5, 5}, {5, 5});
  EXPECT_EQ(gestures.back().drag, glm::vec2(5, 5));
  EXPECT_EQ(gestures.back().pinch, 0);
  EXPECT_EQ(gestures.back().gap, 200);

  Move({-10, 0}, {10, 0});
  EXPECT_EQ(gestures.back().drag, glm::vec2(0));
  EXPECT_EQ(gestures.back().pinch, 20);

  Move({0, 0}, {0, 0});
  EXPECT_EQ(gestures.back().pinch, 0);

  // Fingers that move in the same direction at different speeds don't pinch, now or later.
  Move({10, 0}, {30, 0});
  EXPECT_EQ(gestures.back().pinch, 0);
  Move({5, 0}, {-5, 0});
  EXPECT_EQ(gestures.back().pinch, -10);

  Turn(.8f);
  EXPECT_EQ(gestures.back().twist, 0);
  Turn(1.2f);
  EXPECT_NEAR(gestures.back().twist, 1.2f, .01f);
  Turn(-5);
  EXPECT_NEAR(gestures.back().twist, -5, .01f);
}

TEST_F(MapControlTest, EndsWithFewerOrMoreFingers) {
  for (const bool more : {false, true}) {
    gestures.clear();
    Hold();
    Move({0, 20}, {0, 20});
    Move({0, 20}, {0, 20});
    if (more) {
      Touch(TouchEvent::Press, 3, {10, 10});
    } else {
      Touch(TouchEvent::Release, 2, b);
    }
    Frames();
    Move({0, 20}, {0, 20});
    EXPECT_THAT(gestures, SizeIs(1));
    for (int id : {1, 2, 3}) Touch(TouchEvent::Release, id, a);
    Frames(2);
  }
}

struct Press {
  int frames;  // held, then released for `pause`
  int pause;
  glm::vec2 at{100, 100};
};
struct Taps {
  const char* name;
  std::vector<Press> presses;
  int clicks;
};
void PrintTo(const Taps& t, std::ostream* out) { *out << t.name; }

class DoubleClickTest : public RecognizerTest, public testing::WithParamInterface<Taps> {};

TEST_P(DoubleClickTest, Recognises) {
  auto& recognizer = engine::Object::Create("map").Add<DoubleClickRecognizer>();
  int clicks = 0;
  recognizer.onDoubleClick.Add([&](glm::vec2) { ++clicks; });
  for (const Press& press : GetParam().presses) {
    const int before = clicks;
    Touch(TouchEvent::Press, 1, press.at);
    Frames();
    const int atPress = clicks;
    Frames(press.frames - 1);
    Touch(TouchEvent::Release, 1, press.at);
    Frames(press.pause);
    EXPECT_EQ(clicks, atPress) << "only a press completes it; before: " << before;
  }
  EXPECT_EQ(clicks, GetParam().clicks);
}
INSTANTIATE_TEST_SUITE_P(
    , DoubleClickTest,
    testing::Values(Taps{"Quick", {{1, 1}, {1, 1}}, 1},  //
                    Taps{"LongFirstPress", {{6, 1}, {1, 1}}, 0}, Taps{"LongPause", {{1, 7}, {1, 1}}, 0},
                    Taps{"SecondAfterALongPauseBeginsAnew", {{1, 7}, {1, 1}, {1, 1}}, 1},
                    Taps{"ThreeTapsAreOne", {{1, 1}, {1, 1}, {1, 1}}, 1},
                    Taps{"FourTapsAreTwo", {{1, 1}, {1, 1}, {1, 1}, {1, 1}}, 2},
                    Taps{"AnotherPlace", {{1, 1}, {1, 1, {124, 100}}}, 0},
                    Taps{"AnotherPlaceTwice", {{1, 1}, {1, 1, {124, 100}}, {1, 1, {124, 100}}}, 1}));

}  // namespace
