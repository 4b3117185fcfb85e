#include "engine/input/input.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/engine.h"

namespace engine {
namespace {

class InputTest : public testing::Test {
 protected:
  void Frame() { engine.Step(1 / 30.f); }
  std::span<const Finger> fingers() const { return input.fingers(); }
  // Returns by how many degrees the line through both fingers has turned since the last frame.
  float Twist() const {
    const glm::vec2 before = fingers()[0].previous - fingers()[1].previous;
    const glm::vec2 now = fingers()[0].position - fingers()[1].position;
    return glm::degrees(std::atan2(before.x * now.y - before.y * now.x, glm::dot(before, now)));
  }
  float Gap() const { return glm::distance(fingers()[0].position, fingers()[1].position); }

  Engine engine;
  Input input{engine};
};

TEST_F(InputTest, TapInjectedAtOnceTakesTwoFramesSoThatNobodyMissesIt) {
  input.Inject(MouseEvent{MouseEvent::Press, {10, 20}});
  input.Inject(MouseEvent{MouseEvent::Move, {14, 20}});
  input.Inject(MouseEvent{MouseEvent::Release, {15, 20}});
  Frame();
  ASSERT_EQ(fingers().size(), 1u);
  EXPECT_EQ(fingers()[0].phase, Finger::Began);
  EXPECT_EQ(fingers()[0].position, glm::vec2(10, 20));
  Frame();
  ASSERT_EQ(fingers().size(), 1u);
  EXPECT_EQ(fingers()[0].phase, Finger::Ended);
  EXPECT_EQ(fingers()[0].start, glm::vec2(10, 20));
  EXPECT_EQ(fingers()[0].previous, glm::vec2(10, 20));
  EXPECT_EQ(fingers()[0].position, glm::vec2(15, 20));
  Frame();
  EXPECT_TRUE(fingers().empty());
}

TEST_F(InputTest, FingersKeepTheirIndexAndTimeUntilTheyLift) {
  input.Inject(TouchEvent{TouchEvent::Press, 70, {0, 0}});
  input.Inject(TouchEvent{TouchEvent::Press, 71, {9, 9}});
  Frame();
  input.Inject(TouchEvent{TouchEvent::Release, 70, {0, 0}});
  input.Inject(TouchEvent{TouchEvent::Move, 71, {9, 12}});
  Frame();
  Frame();
  ASSERT_EQ(fingers().size(), 1u);
  EXPECT_EQ(fingers()[0].index, 1);
  EXPECT_EQ(fingers()[0].phase, Finger::Stationary);
  EXPECT_NEAR(fingers()[0].seconds, 2 / 30., 1e-5);

  input.Inject(TouchEvent{TouchEvent::Press, 72, {0, 0}});
  Frame();
  EXPECT_EQ(fingers()[0].index, 0);  // the index of a lifted finger is used again
}

// The map recognizes a pinch only if the fingers move apart while their middle rests, and only if the first
// change is more than a quarter of a centimetre.
TEST_F(InputTest, WheelPinchesRoundThePointerAndLiftsByItself) {
  input.Inject(MouseEvent{MouseEvent::Move, {271, 400}});
  input.Inject(WheelEvent{1});
  input.Inject(WheelEvent{1});
  Frame();
  ASSERT_EQ(fingers().size(), 2u);
  EXPECT_TRUE(fingers()[0].simulated);
  const float gap = Gap();
  float widest = gap;
  int frames = 0;
  for (; !fingers().empty() && frames < 100; ++frames) {
    if (fingers()[0].phase == Finger::Moved) {
      const glm::vec2 a = fingers()[0].position - fingers()[0].previous;
      const glm::vec2 b = fingers()[1].position - fingers()[1].previous;
      EXPECT_LT(glm::dot(glm::normalize(a), glm::normalize(b)), -0.99f);
    }
    EXPECT_EQ((fingers()[0].position + fingers()[1].position) / 2.f, glm::vec2(271, 400));
    widest = std::max(widest, Gap());
    Frame();
  }
  EXPECT_LT(frames, 60);
  EXPECT_NEAR((widest - gap) / input.screen().pixelsPerCentimetre, 1.6f, 0.02f);
}

TEST_F(InputTest, ALongScrollNeverPauses) {
  for (const float notch : {-1.f, 1.f}) {
    float spread = 0, slowest = 1e9f;
    for (int frame = 0; frame < 300; ++frame) {
      if (frame < 100) input.Inject(WheelEvent{notch});
      Frame();
      if (fingers().size() != 2) continue;
      const float step = (Gap() - glm::distance(fingers()[0].previous, fingers()[1].previous)) * notch;
      spread += step;
      if (frame > 10 && frame < 100) slowest = std::min(slowest, step);
    }
    const float centimetre = input.screen().pixelsPerCentimetre;
    EXPECT_NEAR(spread / centimetre, 80, .1f);
    EXPECT_GT(slowest / centimetre, .7f) << "a notch a frame";
    EXPECT_TRUE(fingers().empty());
  }
}

TEST_F(InputTest, CtrlDragTwistsWithoutPinching) {
  input.Inject(KeyEvent{Key::LeftCtrl, true});
  input.Inject(MouseEvent{MouseEvent::Press, {100, 100}});
  Frame();
  ASSERT_EQ(fingers().size(), 2u);
  const float gap = Gap();
  float turned = 0;
  for (int x = 101; x <= 176; ++x) {  // about 2 cm
    input.Inject(MouseEvent{MouseEvent::Move, {x, 100}});
    Frame();
    const float twist = Twist();
    EXPECT_TRUE(twist == 0 || twist >= 2) << twist;  // the map would take a smaller turn for a pinch
    turned += twist;
    EXPECT_NEAR(Gap(), gap, 0.2f);
  }
  EXPECT_NEAR(turned, 75 / 37.8f * 20, 2.6f);
  input.Inject(MouseEvent{MouseEvent::Release, {176, 100}});
  Frame();
  Frame();
  EXPECT_TRUE(fingers().empty());
}

TEST_F(InputTest, OneFingerCountsWhileMultiTouchIsOff) {
  input.SetMultiTouch(false);
  input.Inject(TouchEvent{TouchEvent::Press, 1, {5, 5}});
  input.Inject(TouchEvent{TouchEvent::Press, 2, {50, 50}});
  input.Inject(WheelEvent{1});
  Frame();
  ASSERT_EQ(fingers().size(), 1u);
  EXPECT_EQ(input.wheel(), 1);

  input.SetMultiTouch(true);
  input.Inject(TouchEvent{TouchEvent::Press, 3, {50, 50}});
  Frame();
  EXPECT_EQ(fingers().size(), 2u);
  input.SetMultiTouch(false);
  Frame();
  Frame();
  EXPECT_EQ(fingers().size(), 1u);
}

TEST_F(InputTest, WheelOverTheCanvasIsLeftToIt) {
  input.SetCanvasTest([](glm::vec2 p) { return p.y < 100; });
  input.Inject(MouseEvent{MouseEvent::Move, {10, 50}});
  input.Inject(WheelEvent{-1});
  Frame();
  EXPECT_TRUE(fingers().empty());
  EXPECT_EQ(input.wheel(), -1);
}

TEST_F(InputTest, KeysArePressedHeldAndReleasedOnce) {
  input.Inject(KeyEvent{Key::Escape, true});
  input.Inject(KeyEvent{Key::Escape, true, true});
  Frame();
  EXPECT_TRUE(input.Pressed(Key::Escape));
  EXPECT_FALSE(input.Released(Key::Escape));
  Frame();
  EXPECT_FALSE(input.Pressed(Key::Escape));
  EXPECT_TRUE(input.Held(Key::Escape));
  input.Inject(KeyEvent{Key::Escape, false});
  Frame();
  EXPECT_TRUE(input.Released(Key::Escape));
  EXPECT_FALSE(input.Held(Key::Escape));
  Frame();
  EXPECT_FALSE(input.Released(Key::Escape));
}

TEST_F(InputTest, ArrowsDontWalkWhileATextIsWritten) {
  input.Inject(KeyEvent{Key::Up, true});
  input.Inject(KeyEvent{Key::Left, true});
  Frame();
  EXPECT_EQ(input.arrows(), glm::vec2(-1, 1));
  input.StartWriting({100, 100}, 20);
  EXPECT_EQ(input.arrows(), glm::vec2(0, 0));
  input.StopWriting();
  EXPECT_EQ(input.arrows(), glm::vec2(-1, 1));
}

TEST_F(InputTest, WindowEventsComeInPixelsFromTheBottomLeft) {
  input.SetScreen({{540, 960}, 2, 0});  // a dense display of unknown physical size
  EXPECT_GT(input.screen().pixelsPerCentimetre, 0);

  SDL_Event event{};
  event.type = SDL_MOUSEBUTTONDOWN;
  event.button.button = SDL_BUTTON_LEFT;
  event.button.x = 100;
  event.button.y = 30;
  input.Handle(event);
  event.button.which = SDL_TOUCH_MOUSEID;  // the same touch, reported a second time as a mouse event
  event.button.x = 200;
  input.Handle(event);
  event = {};
  event.type = SDL_FINGERDOWN;
  event.tfinger.x = 0.5f;
  event.tfinger.y = 0.25f;
  input.Handle(event);
  Frame();
  ASSERT_EQ(fingers().size(), 2u);
  EXPECT_EQ(fingers()[0].position, glm::vec2(200, 900));
  EXPECT_EQ(fingers()[1].position, glm::vec2(270, 720));
}

class InputMethodTest : public InputTest {
 protected:
  void Compose(const char* text, int start = 0, int length = -1) {
    SDL_Event event{};
    event.type = SDL_TEXTEDITING_EXT;
    event.editExt.text = SDL_strdup(text);
    event.editExt.start = start;
    event.editExt.length = length;
    input.Handle(event);
  }
  void Commit(const char* text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    SDL_strlcpy(event.text.text, text, sizeof event.text.text);
    input.Handle(event);
  }
  void Press(SDL_Keycode key) {
    SDL_Event event{};
    event.type = SDL_KEYDOWN;
    event.key.keysym.sym = key;
    input.Handle(event);
  }
  void LoseFocus() {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    input.Handle(event);
  }
  // Returns the text that reaches a field in the next frame, with composed text in brackets.
  std::string Typed() {
    Frame();
    std::string typed;
    for (const InputEvent& event : input.events()) {
      if (const auto* text = std::get_if<TextEvent>(&event)) typed += text->text;
      if (const auto* compose = std::get_if<ComposeEvent>(&event)) typed += "[" + compose->text + "]";
    }
    return typed;
  }
};

TEST_F(InputMethodTest, TellsWhatIsBeingConverted) {
  Compose("山路を歩く", 3, 2);
  Frame();
  const auto& compose = std::get<ComposeEvent>(input.events()[0]);
  EXPECT_EQ(compose.text, "山路を歩く");
  EXPECT_EQ(compose.cursor, 3);
  EXPECT_EQ(compose.length, 2);
}

TEST_F(InputMethodTest, ComposedWordsStayOnceWhenTheWindowIsLeft) {
  const char* const kLong = "やまみちをあるいてとうげまで";  // so long that SDL sends it in two events
  for (const bool comesLater : {true, false}) {
    Compose(kLong);
    LoseFocus();
    Compose("");
    if (comesLater) {
      Commit("やまみちをあるいてと");
      Commit("うげまで");
    }
    EXPECT_EQ(Typed(), "[" + std::string(kLong) + "]" + kLong + "[]");
    Compose("さ");
    Commit("さ");
    EXPECT_EQ(Typed(), "[さ]さ");
  }
}

TEST_F(InputMethodTest, AltDoesntStayDownWhileWordsAreComposed) {
  Compose("さんぽ");
  SDL_SetModState(KMOD_LALT);
  Press(SDLK_LALT);
  EXPECT_EQ(SDL_GetModState(), KMOD_NONE);
}

TEST_F(InputMethodTest, WhatAFieldHasKeptDoesntComeToTheNextOne) {
  input.StartWriting({0, 0}, 20);
  Compose("さんぽ");
  EXPECT_EQ(Typed(), "[さんぽ]");
  input.StopWriting();
  Press(SDLK_UP);  // the player walks with this key
  input.StartWriting({0, 100}, 20);
  Commit("さんぽ");
  EXPECT_EQ(Typed(), "");
  Commit("さんぽ");
  EXPECT_EQ(Typed(), "さんぽ") << "written anew";
}

}  // namespace
}  // namespace engine
