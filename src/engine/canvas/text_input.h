#pragma once

#include <string>

#include "engine/canvas/area.h"

namespace engine {

// What the keyboard or an input method gives to the selected object.
struct TextSample {
  enum class Kind {
    Insert,   // finished text
    Compose,  // the text an input method is working on; empty when it gives up
    Key,
  };
  enum class Key {
    None,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Enter,
    Escape,
    Tab,
    SelectAll,
    Copy,
    Cut,
    Paste
  };

  Kind kind = Kind::Insert;
  std::string text;
  int cursor = 0;  // within the composed text, in code points
  Key key = Key::None;
  bool shift = false;  // extends the selection
};

// The device's side of text input, given to the EventSystem by the window's owner.
class TextInputHost {
 public:
  virtual ~TextInputHost() = default;
  // Text is wanted at this place of the screen: pixels from the lower left corner.
  virtual void Start(const Area& place) = 0;
  virtual void Stop() = 0;
  virtual std::string clipboard() { return {}; }
  virtual void SetClipboard(const std::string&) {}
};

// Implemented by components that take typed text while their object is selected.
struct TextReceiver {
  virtual ~TextReceiver() = default;
  virtual void OnText(const TextSample&) = 0;
};

}  // namespace engine
