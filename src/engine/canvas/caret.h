#pragma once

#include "engine/text/text_layout.h"

// Where a caret stands in a text that is laid out. Places are relative to the upper left corner.
namespace engine {

struct Caret {
  std::size_t at = 0;     // before this character
  bool endsLine = false;  // the line above, which was full: without it, `at` begins the next one
};

// The line that holds the caret; behind the last character it is on the last line.
std::size_t LineOf(const TextLayout& layout, Caret caret);
float CaretX(const TextLayout& layout, Caret caret);
Caret CaretNear(const TextLayout& layout, std::size_t line, float x);
Caret EndOfLine(const TextLayout& layout, std::size_t line);

// How far the text has to move, from where it has moved to before, for the caret to be seen in a room of that
// size. It leaves no more room empty than it must.
glm::vec2 ScrollToCaret(const TextLayout& layout, Caret caret, glm::vec2 room, glm::vec2 before);

}  // namespace engine
