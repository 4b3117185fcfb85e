#pragma once

#include <cstddef>
#include <string_view>

// Functions that move a caret through a text.
namespace engine {

// Whether the caret may be at a place. It can't be inside of what a reader takes for one character: a joined
// emoji, a flag, or a letter with its marks.
bool CaretMayStandAt(std::u32string_view text, std::size_t place);
std::size_t CaretStepBack(std::u32string_view text, std::size_t place);
std::size_t CaretStepOn(std::u32string_view text, std::size_t place);

// A sequence in one script without a space: 散歩の途中 has the words 散歩, の and 途中.
struct Word {
  std::size_t begin, end;
};
Word WordAt(std::u32string_view text, std::size_t character);
// CaretWordBack returns the beginning of the word before a place, CaretWordOn the end of the word after it.
std::size_t CaretWordBack(std::u32string_view text, std::size_t place);
std::size_t CaretWordOn(std::u32string_view text, std::size_t place);

}  // namespace engine
