#include "engine/text/line_breaks.h"

#include <string_view>

namespace engine {

namespace {

constexpr std::u32string_view kNeverFirst =
    U")]},.:;!?%’”»"
    U"、。，．・：；！？…‥％‰℃゛゜）］｝」』】〉》〕〗〙｠｡｣､･ﾞﾟ"
    U"ーｰ々〻ゝゞヽヾ‐–〜～"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶｧｨｩｪｫｯｬｭｮ"
    U"\u3099\u309A\uFE0E\uFE0F";  // accents and variants of the character before them
constexpr std::u32string_view kNeverLast = U"([{‘“«（［｛「『【〈《〔〖〘｟｢￥＄￡＃";

constexpr std::u32string_view kPauses = U"、。，．！？・", kClosing = U"）」』】";

enum class Script { Other, Digit, Hiragana, Katakana, Kanji };

bool Has(std::u32string_view all, char32_t c) { return all.find(c) != all.npos; }

Script ScriptOf(char32_t c) {
  if (c >= U'0' && c <= U'9') return Script::Digit;
  if (c >= U'\u3041' && c <= U'\u309F') return Script::Hiragana;
  if (c >= U'\u30A0' && c <= U'\u30FF') return Script::Katakana;
  return (c >= U'\u4E00' && c <= U'\u9FFF') || c == U'々' ? Script::Kanji : Script::Other;
}
bool IsKanji(char32_t c) { return ScriptOf(c) == Script::Kanji; }
bool IsJapanese(char32_t c) { return c >= 0x2E80; }

// Whether a character is a polite prefix: お and ご belong to the word after them, as in お試し.
bool IsPolite(std::u32string_view text, std::size_t at) {
  return Has(U"おご", text[at]) && at + 1 < text.size() && IsKanji(text[at + 1]);
}

// Whether a text ends with the stem of a verb that another word continues, as in ふり返る and 使い道.
bool IsStem(std::u32string_view text) {
  constexpr std::u32string_view kLetters = U"いきぎしじちびみりえけげせめべれ";
  if (!Has(kLetters, text.back())) return false;
  for (const std::u32string_view word : {U"だけ", U"とき", U"より", U"ばかり"}) {
    if (text.ends_with(word)) return false;
  }
  const bool isAdjective = text.back() == U'い' && !(text.size() > 1 && IsKanji(text[text.size() - 2]));
  return !isAdjective;
}

// Whether a text ends with a word that belongs to the next one, as in もう一度 and その町.
bool LeansOnNext(std::u32string_view text) {
  for (const std::u32string_view word : {U"この", U"その", U"あの", U"どの", U"次の", U"いまの", U"もう"}) {
    if (text.ends_with(word)) return true;
  }
  return false;
}

// Whether a text begins with a common word without kanji, which no change of script marks as a new word.
bool BeginsWord(std::u32string_view text) {
  for (const std::u32string_view word : {U"ください", U"ござい", U"あり", U"でき", U"なり", U"もう一",
                                         U"まだ", U"すべて", U"ここ", U"この", U"その", U"どんぐり"}) {
    if (text.starts_with(word)) return true;
  }
  return false;
}

// Whether a noun with a single particle ends before `next`. The character at `next` rules out a double
// particle, as in には, and the ending of a verb, as in 広がる.
bool EndsNoun(std::u32string_view text, std::size_t next) {
  const bool isParticle = next > 1 && Has(U"はがに", text[next - 1]);
  const Script noun = isParticle ? ScriptOf(text[next - 2]) : Script::Other;
  return (noun == Script::Kanji || noun == Script::Katakana) &&
         Has(U"あいうおかこさたちつどなふまみめゆわ", text[next]);
}

// Rates a place between hiragana and another script. Particles and endings are written in hiragana, after the
// word that they belong to, so a new phrase usually begins there.
LineEnding EndingBehindHiragana(std::u32string_view text, std::size_t next) {
  const std::u32string_view before = text.substr(0, next);
  return IsPolite(text, next - 1) || IsStem(before) || LeansOnNext(before) ? LineEnding::Within
                                                                           : LineEnding::Phrase;
}
LineEnding EndingBeforeHiragana(std::u32string_view text, std::size_t next) {
  if (text[next - 1] == U'を' || IsPolite(text, next)) return LineEnding::Phrase;
  return EndsNoun(text, next) || BeginsWord(text.substr(next)) ? LineEnding::Word : LineEnding::Within;
}

}  // namespace

bool IsSpace(char32_t c) { return c == U' ' || c == U'\u3000' || c == U'\t'; }

LineEnding EndingBefore(std::u32string_view text, std::size_t next) {
  const char32_t before = text[next - 1], after = text[next];
  if (Has(kNeverFirst, after) || Has(kNeverLast, before)) return LineEnding::Never;
  if (IsSpace(after) || !(IsSpace(before) || IsJapanese(before) || IsJapanese(after)))
    return LineEnding::Within;
  if (Has(kPauses, before)) return LineEnding::Pause;
  if (IsSpace(before)) return LineEnding::Word;
  const Script last = ScriptOf(before), first = ScriptOf(after);
  if (Has(kClosing, before)) return first == Script::Hiragana ? LineEnding::Within : LineEnding::Pause;
  if (first == Script::Hiragana) return EndingBeforeHiragana(text, next);
  if (last == Script::Hiragana) return EndingBehindHiragana(text, next);
  const bool isCounted = last == Script::Digit && first == Script::Kanji;  // a number with a unit: 12個
  return last == first || isCounted ? LineEnding::Within : LineEnding::Word;
}

}  // namespace engine
