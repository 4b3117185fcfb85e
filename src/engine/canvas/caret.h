#pragma once

#include "engine/text/text_layout.h"

// Where a caret stands in a text that is laid out. Places are relative to the upper left corner.
namespace engine {

struct Caret {
  std::size_t at = 0;     // before this character
  bool endsLine = false;  // at the end of a full line, not before the next one, where `at` is the same
};

// The line that holds the caret; behind the last character it is on the last line.
std::size_t LineOf(const TextLayout& layout, Caret caret);
float CaretX(const TextLayout& layout, Caret caret);
Caret CaretNear(const TextLayout& layout, std::size_t line, float x);
Caret EndOfLine(const TextLayout& layout, std::size_t line);

// How far to scroll the text, which is scrolled by `before` now, so that the caret is seen in a field of the
// size `room`. Never leaves more of the field empty than the text needs.
glm::vec2 ScrollToCaret(const TextLayout& layout, Caret caret, glm::vec2 room, glm::vec2 before);

// How far down the text goes on below such a room.
float LowestScroll(const TextLayout& layout, glm::vec2 room);

}  // namespace engine
