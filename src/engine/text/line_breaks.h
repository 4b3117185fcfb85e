#pragma once

namespace engine {

bool IsSpace(char32_t c);

// Whether two neighbours may stand on different lines at all, be it within a word: closing marks and small
// kana begin no line, opening brackets end none.
bool MayPart(char32_t before, char32_t next);

// Whether a word ends between them: behind a space, and on either side of a Japanese character.
bool IsBetweenWords(char32_t before, char32_t next);

}  // namespace engine
