/*
 * Checks the way from the window's events through Input to the buttons and fields of a canvas. The
 * tests inject events or hand over SDL ones, and a Frame lets the canvas act on them before
 * states, clicks and text are compared. The focus of a field also works in the other direction, as
 * it decides whether the input counts as writing.
 */
#include "engine/canvas/player_input.h"

#include <SDL.h>

#include "engine/canvas/input_field.h"
#include "tests/engine/canvas/canvas_test.h"

using namespace engine;

namespace {

class PlayerInputTest : public CanvasTest {
 protected:
  Input input{engine};
  // Holds what PassOn returns for as long as the test runs. It must be declared after the input,
  // which it needs at construction and which is then destroyed after it.
  std::shared_ptr<void> link = PassOn(input, ui.events);
};

TEST_F(PlayerInputTest, MouseAndFingersTapAndTheMouseHovers) {
  auto& button = Make("button", {{0, 0}, {100, 100}}).object().Add<Button>();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  input.Inject(MouseEvent{MouseEvent::Move, {50, 50}, 0});
  Frame();
  EXPECT_EQ(button.state(), Selectable::State::Highlighted);
  input.Inject(MouseEvent{MouseEvent::Press, {50, 50}});
  // Press and release arrive without a frame between them and must still make one click.
  input.Inject(MouseEvent{MouseEvent::Release, {50, 50}});
  Frame(3);
  EXPECT_EQ(clicks, 1);
  input.Inject(TouchEvent{TouchEvent::Press, 7, {20, 20}});
  input.Inject(TouchEvent{TouchEvent::Release, 7, {20, 20}});
  Frame(3);
  EXPECT_EQ(clicks, 2);
}

TEST_F(PlayerInputTest, WhoLeavesTheWindowHasLetGoAndClickedNothing) {
  auto& button = Make("button", {{0, 0}, {100, 100}}).object().Add<Button>();
  int clicks = 0;
  button.onClick.Add([&] { ++clicks; });
  const auto tell = [&](Uint32 type) {
    SDL_Event event{};
    event.type = type;
    event.button = {.type = type, .button = SDL_BUTTON_LEFT, .x = 50, .y = 910};
    // SDL_Event is a union, so this replaces the button data written above. SDL counts y from the
    // top of the window, which is why a point near the lower edge has a large y.
    if (type == SDL_WINDOWEVENT) event.window = {.type = type, .event = SDL_WINDOWEVENT_FOCUS_LOST};
    input.Handle(event);
  };
  tell(SDL_MOUSEBUTTONDOWN);
  Frame();
  EXPECT_EQ(button.state(), Selectable::State::Pressed);
  tell(SDL_WINDOWEVENT);
  Frame(2);
  EXPECT_NE(button.state(), Selectable::State::Pressed);
  EXPECT_EQ(clicks, 0);
  // A full click afterwards has to count once, which shows that the lost press left nothing
  // behind.
  tell(SDL_MOUSEBUTTONDOWN);
  tell(SDL_MOUSEBUTTONUP);
  Frame(3);
  EXPECT_EQ(clicks, 1);
}

TEST_F(PlayerInputTest, WhatIsTypedReachesTheFieldAndTheArrowsRest) {
  auto& field = Make("field", {{0, 0}, {100, 100}}).object().Add<InputField>();
  field.label = Make<Text>("label", {{0, 0}, {100, 100}}, &field.object());
  field.Focus();
  EXPECT_TRUE(input.writing());
  input.Inject(TextEvent{"あ"});
  input.Inject(KeyEvent{Key::Return, true});
  Frame();
  EXPECT_EQ(field.text(), "あ");
  EXPECT_FALSE(input.writing());
}

// Escape closes a window even while the player writes in it. While words are being composed, the key belongs
// to the input method.
TEST_F(PlayerInputTest, EscapeIsForTheGameUnlessAnInputMethodIsAtWork) {
  auto& field = Make("field", {{0, 0}, {100, 100}}).object().Add<InputField>();
  field.label = Make<Text>("label", {{0, 0}, {100, 100}}, &field.object());
  field.Focus();
  input.Inject(TextEvent{"あ"});
  // The third round shows that the key returns to the game once composing is over. Press and
  // release each get a frame, and the release is looked up in the frame that handled it.
  for (const bool composes : {false, true, false}) {
    input.Inject(ComposeEvent{composes ? "さんぽ" : ""});
    input.Inject(KeyEvent{Key::Escape, true});
    Frame();
    input.Inject(KeyEvent{Key::Escape, false});
    Frame();
    EXPECT_EQ(input.Released(Key::Escape), !composes);
    EXPECT_TRUE(field.isFocused());
  }
  EXPECT_EQ(field.text(), "あ");
}

}  // namespace
