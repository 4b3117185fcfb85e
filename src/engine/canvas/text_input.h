#pragma once

#include <string>

#include "engine/input/event.h"

namespace engine {

// Keyboard gives text fields access to the input method and the clipboard of the device.
class Keyboard {
 public:
  virtual ~Keyboard() = default;
  // Starts text input. The input method shows its suggestions beside the current word: `word` is the word's
  // lower left corner on the screen, and `height` its height.
  virtual void StartWriting(glm::vec2 word, float height) = 0;
  virtual void StopWriting() = 0;
  virtual std::string clipboard() = 0;
  virtual void SetClipboard(const std::string& text) = 0;
};

// A component that receives keys, typed text and the unfinished text of input methods while its object is
// selected.
struct TextReceiver {
  virtual ~TextReceiver() = default;
  virtual void OnTyped(const InputEvent& event) = 0;
};

}  // namespace engine
