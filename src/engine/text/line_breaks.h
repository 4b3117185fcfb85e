#pragma once

#include <cstddef>
#include <string_view>

namespace engine {

bool IsSpace(char32_t c);

// How good the place between two characters is for the end of a line, from worst to best.
enum class LineEnding {
  Never,   // before closing marks and small kana, and after opening brackets
  Within,  // within a word
  Word,    // after a space, and where the script changes in Japanese
  Phrase,  // after a Japanese noun or verb with its particles and endings
  Pause,   // after a Japanese comma, full stop or closing bracket
};

// Rates the place before the character at `next`, which must not be the first one.
LineEnding EndingBefore(std::u32string_view text, std::size_t next);

}  // namespace engine
