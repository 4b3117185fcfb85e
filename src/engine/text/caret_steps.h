#pragma once

#include <cstddef>
#include <string_view>

// The steps of a caret through a text.
namespace engine {

// Not within what a reader takes for one character: a joined emoji, a flag, a letter with its marks.
bool CaretMayStandAt(std::u32string_view text, std::size_t place);
std::size_t CaretStepBack(std::u32string_view text, std::size_t place);
std::size_t CaretStepOn(std::u32string_view text, std::size_t place);

// What stands in one script without a space, as 散歩 and の in 散歩の途中.
struct Word {
  std::size_t begin, end;
};
Word WordAt(std::u32string_view text, std::size_t character);
// To the beginning of the word before this place, or to the end of the one behind it.
std::size_t CaretWordBack(std::u32string_view text, std::size_t place);
std::size_t CaretWordOn(std::u32string_view text, std::size_t place);

}  // namespace engine
