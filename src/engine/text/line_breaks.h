#pragma once

#include <string_view>
#include <vector>

namespace engine {

bool IsSpace(char32_t c);

// How good the place between two characters is for the end of a line, from worst to best.
enum class LineEnding {
  Never,   // before closing marks and small kana, and after opening brackets
  Within,  // within a word
  Part,    // after a slash in an address or a path
  Word,    // after a space, before a Latin word in Japanese, and where a Japanese phrase may end
  Phrase,  // after a Japanese noun or verb with its particles and endings
  Pause,   // after a Japanese comma or full stop
};

// Rates the place before each character of a text.
std::vector<LineEnding> RateLineEndings(std::u32string_view text);

}  // namespace engine
