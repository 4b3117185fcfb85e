#pragma once

#include <cstddef>
#include <string_view>

namespace engine {

bool IsSpace(char32_t c);

// How well a line may end between two neighbours; each is a better place than the ones before it.
enum class LineEnding {
  Never,   // closing marks and small kana begin no line, opening brackets end none
  Within,  // a word
  Word,    // behind a space, and where Japanese goes on in another script
  Phrase,  // a Japanese noun or verb with the particles and endings behind it
  Pause,   // behind a Japanese comma, full stop or closing bracket
};

// Between the character at `next`, which isn't the first, and the one before it.
LineEnding EndingBefore(std::u32string_view text, std::size_t next);

}  // namespace engine
