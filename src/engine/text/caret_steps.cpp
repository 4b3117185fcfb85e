/*
 * Decides where a caret may stand, and moves it by characters or by words. A step moves one place
 * and goes on until CaretMayStandAt agrees, which it does at both ends of the text, so the loops
 * end. For words, WordScriptAt gives each character a script, and WordAt joins neighbours of the
 * same script.
 */
#include "engine/text/caret_steps.h"

#include <hb.h>

#include "engine/text/line_breaks.h"

namespace engine {

namespace {

constexpr char32_t kZeroWidthJoiner = 0x200D;

bool IsWithin(char32_t c, char32_t first, char32_t last) { return c >= first && c <= last; }

hb_unicode_general_category_t CategoryOf(char32_t c) {
  return hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
}

// Whether a character belongs to the one before it, such as an accent or the skin tone of an emoji.
bool IsMark(char32_t c) {
  switch (CategoryOf(c)) {
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
      return true;
    default:
      // By their Unicode category, none of these are marks, so they must be named here.
      return c == kZeroWidthJoiner || IsWithin(c, U'ﾞ', U'ﾟ') || IsWithin(c, 0x1F3FB, 0x1F3FF) ||  // skin
             IsWithin(c, 0xE0020, 0xE007F);  // letters in flags of regions
  }
}

bool IsFlagLetter(char32_t c) { return IsWithin(c, 0x1F1E6, 0x1F1FF); }

bool IsBlank(char32_t c) { return IsSpace(c) || c == U'\n'; }

hb_script_t WordScriptAt(std::u32string_view text, std::size_t at) {
  const char32_t c = text[at];
  // Blanks share this value, so WordAt returns a run of blanks if it is asked for one.
  if (IsBlank(c)) return HB_SCRIPT_INVALID;
  const auto category = CategoryOf(c);
  // Digits count as Latin, which makes abc123 one word.
  if (category == HB_UNICODE_GENERAL_CATEGORY_DECIMAL_NUMBER) return HB_SCRIPT_LATIN;
  const hb_script_t script = hb_unicode_script(hb_unicode_funcs_get_default(), c);
  const bool goesOn = script == HB_SCRIPT_INHERITED ||  // such as ー, which continues the script before it
                      (script == HB_SCRIPT_COMMON && category == HB_UNICODE_GENERAL_CATEGORY_MODIFIER_LETTER);
  // In ラーメン, the ー takes the script of ラ, so the word isn't split. At the start of a text there is
  // nothing to continue, and the character keeps its own script.
  return goesOn && at > 0 ? WordScriptAt(text, at - 1) : script;
}

}  // namespace

bool CaretMayStandAt(std::u32string_view text, std::size_t place) {
  // This check comes first because a mark at the start of a line has no character there to belong
  // to.
  if (place == 0 || place >= text.size() || text[place - 1] == U'\n') return true;
  if (IsMark(text[place]) || text[place - 1] == kZeroWidthJoiner) return false;
  if (!IsFlagLetter(text[place])) return true;
  std::size_t first = place;  // first letter of a row of flags, which have two letters each
  while (first > 0 && IsFlagLetter(text[first - 1])) --first;
  // In a row of four letters, place 2 lies between two flags, while 1 and 3 would split one.
  return (place - first) % 2 == 0;
}

std::size_t CaretStepBack(std::u32string_view text, std::size_t place) {
  if (place > 0) --place;
  while (!CaretMayStandAt(text, place)) --place;
  return place;
}

std::size_t CaretStepOn(std::u32string_view text, std::size_t place) {
  if (place < text.size()) ++place;
  while (!CaretMayStandAt(text, place)) ++place;
  return place;
}

Word WordAt(std::u32string_view text, std::size_t character) {
  // `character` must be less than the size of the text, since it is read at once. CaretWordBack
  // and CaretWordOn make sure of that.
  const hb_script_t script = WordScriptAt(text, character);
  Word word{character, character + 1};
  while (word.begin > 0 && WordScriptAt(text, word.begin - 1) == script) --word.begin;
  while (word.end < text.size() && WordScriptAt(text, word.end) == script) ++word.end;
  return word;
}

// In "ab cd", place 3 leads to 0: the space is skipped first, then the word is found by its last
// character.
std::size_t CaretWordBack(std::u32string_view text, std::size_t place) {
  while (place > 0 && IsBlank(text[place - 1])) --place;
  return place > 0 ? WordAt(text, place - 1).begin : 0;
}

std::size_t CaretWordOn(std::u32string_view text, std::size_t place) {
  while (place < text.size() && IsBlank(text[place])) ++place;
  return place < text.size() ? WordAt(text, place).end : place;
}

}  // namespace engine
