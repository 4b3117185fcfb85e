#pragma once

#include <SDL_keycode.h>

#include <cstdint>
#include <glm/vec2.hpp>
#include <string>
#include <variant>

namespace engine {

// A key, identified by what it types on the player's keyboard layout. Any other SDL key code may be cast to
// Key.
enum class Key : std::int32_t {
  Escape = SDLK_ESCAPE,
  Return = SDLK_RETURN,
  Tab = SDLK_TAB,
  Space = SDLK_SPACE,
  Backspace = SDLK_BACKSPACE,
  Delete = SDLK_DELETE,
  Left = SDLK_LEFT,
  Right = SDLK_RIGHT,
  Up = SDLK_UP,
  Down = SDLK_DOWN,
  Home = SDLK_HOME,
  End = SDLK_END,
  LeftShift = SDLK_LSHIFT,
  RightShift = SDLK_RSHIFT,
  LeftCtrl = SDLK_LCTRL,
  RightCtrl = SDLK_RCTRL,
  A = SDLK_a,
  C = SDLK_c,
  V = SDLK_v,
  X = SDLK_x,
  Z = SDLK_z,
};

// Input events from the window, a test or a recorded script. Positions are pixels from the bottom left.
struct KeyEvent {
  Key key;
  bool down;
  bool repeat = false;  // sent again because the key is held
};
struct MouseEvent {
  enum Kind { Press, Move, Release } kind;
  glm::vec2 position;
  int button = 1;
  bool lost = false;  // released only because the window has lost the focus: no click
};
struct WheelEvent {
  float notches;  // above 0: away from the player
};
struct TouchEvent {
  enum Kind { Press, Move, Release } kind;
  std::int64_t id;
  glm::vec2 position;
};
struct TextEvent {
  std::string text;  // final text, UTF-8
};
struct ComposeEvent {
  std::string text;  // unfinished text of the input method; empty when it has ended
  int cursor = 0;    // position in code points
  int length = 0;    // length of the part from the cursor on that is being converted
};
using InputEvent = std::variant<KeyEvent, MouseEvent, WheelEvent, TouchEvent, TextEvent, ComposeEvent>;

}  // namespace engine
