#pragma once

#include "engine/text/text_layout.h"

// Positions of the caret in a text that is laid out, relative to the text's upper left corner.
namespace engine {

struct Caret {
  std::size_t at = 0;     // index of the character after the caret
  bool endsLine = false;  // whether the caret is at the end of a wrapped line, not at the start of the next
};

// Returns the line that holds the caret. After the last character, that is the last line.
std::size_t LineOf(const TextLayout& layout, Caret caret);
float CaretX(const TextLayout& layout, Caret caret);
Caret CaretNear(const TextLayout& layout, std::size_t line, float x);
Caret EndOfLine(const TextLayout& layout, std::size_t line);

// Returns how far to scroll a text so that its caret is visible in a field of the size `room`. `before` is
// the current scroll offset. The field shows no empty space that the text could fill.
glm::vec2 ScrollToCaret(const TextLayout& layout, Caret caret, glm::vec2 room, glm::vec2 before);

// Returns how much of the text lies below the end of a field of the size `room` when it isn't scrolled.
float LowestScroll(const TextLayout& layout, glm::vec2 room);

}  // namespace engine
