#pragma once

#include "engine/text/text_layout.h"

// Where a caret stands in a text that is laid out. Places are relative to the upper left corner.
namespace engine {

// The line that holds a character; a caret behind the last one is on the last line.
std::size_t LineOf(const TextLayout& layout, std::size_t character);
float CaretX(const TextLayout& layout, std::size_t character);
std::size_t CharacterNear(const TextLayout& layout, std::size_t line, float x);

// How far the text has to move, from where it has moved to before, for the caret to be seen in a room of that
// size. It leaves no more room empty than it must.
glm::vec2 ScrollToCaret(const TextLayout& layout, std::size_t character, glm::vec2 room, glm::vec2 before);

}  // namespace engine
