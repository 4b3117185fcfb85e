#pragma once

#include <string>

#include "engine/input/event.h"

namespace engine {

// The device's side of typing, given to the EventSystem.
class Keyboard {
 public:
  virtual ~Keyboard() = default;
  // Text is wanted; an input method shows its list beside the word, which reaches from this corner of the
  // screen so far up.
  virtual void StartWriting(glm::vec2 word, float height) = 0;
  virtual void StopWriting() = 0;
  virtual std::string clipboard() = 0;
  virtual void SetClipboard(const std::string& text) = 0;
};

// A component that takes text, keys and composing text while its object is selected.
struct TextReceiver {
  virtual ~TextReceiver() = default;
  virtual void OnTyped(const InputEvent& event) = 0;
};

}  // namespace engine
