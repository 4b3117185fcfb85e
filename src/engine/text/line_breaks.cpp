/*
 * Rates how well a line can end before each character. RateLineEndings gets the phrase ratings for
 * the whole text, then gives each pair of neighbours to EndingBetween, where the first rule that
 * fits wins, so the order of its checks matters.
 */
#include "engine/text/line_breaks.h"

#include "engine/text/phrase_ends.h"

namespace engine {

namespace {

constexpr std::u32string_view kNeverFirst =
    U")]},.:;!?%’”»"
    U"、。，．・：；！？…‥％‰℃゛゜）］｝」』】〉》〕〗〙｠｡｣､･ﾞﾟ"
    U"ーｰ々〻ゝゞヽヾ‐–〜～"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶｧｨｩｪｫｯｬｭｮ"
    U"\u3099\u309A\uFE0E\uFE0F";  // accents and variants of the character before them
constexpr std::u32string_view kNeverLast = U"([{‘“«（［｛「『【〈《〔〖〘｟｢￥＄￡＃";
constexpr std::u32string_view kPauses = U"、。，．！？・";

// Above these ratings, a Japanese phrase surely ends at a place, or may end there.
constexpr int kSure = 1250, kPossible = -500;

bool Has(std::u32string_view all, char32_t c) { return all.find(c) != all.npos; }
// Everything from here upwards counts, so Hangul, fullwidth forms and emoji do too.
bool IsJapanese(char32_t c) { return c >= 0x2E80; }

LineEnding EndingBetween(char32_t before, char32_t after, int phraseEnd) {
  if (Has(kNeverFirst, after) || Has(kNeverLast, before)) return LineEnding::Never;
  // As this comes before the next check, only the place after the last of several spaces can be
  // Word.
  if (IsSpace(after)) return LineEnding::Within;
  if (IsSpace(before)) return LineEnding::Word;
  if (!IsJapanese(before) && !IsJapanese(after)) {
    // In a//b, only the place after the second slash is Part.
    return before == U'/' && after != U'/' ? LineEnding::Part : LineEnding::Within;
  }
  if (Has(kPauses, before)) return LineEnding::Pause;
  if (phraseEnd > kSure) return LineEnding::Phrase;
  // Digits lie below A, so the 3 in 第3 doesn't count as a word.
  const bool beginsLatinWord = after >= U'A' && after < 0x2000;
  return phraseEnd > kPossible || beginsLatinWord ? LineEnding::Word : LineEnding::Within;
}

}  // namespace

bool IsSpace(char32_t c) { return c == U' ' || c == U'\u3000' || c == U'\t'; }

std::vector<LineEnding> RateLineEndings(std::u32string_view text) {
  const std::vector<int> phraseEnds = RatePhraseEnds(text);
  std::vector<LineEnding> endings(text.size(), LineEnding::Never);
  // The first character has none before it and stays Never.
  for (std::size_t i = 1; i < text.size(); ++i) {
    endings[i] = EndingBetween(text[i - 1], text[i], phraseEnds[i]);
  }
  return endings;
}

}  // namespace engine
