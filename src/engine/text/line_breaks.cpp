#include "engine/text/line_breaks.h"

#include <string_view>

namespace engine {

namespace {

constexpr std::u32string_view kNeverFirst =
    U")]},.:;!?%’”»"
    U"、。，．・：；！？…‥％‰℃゛゜）］｝」』】〉》〕〗〙｠｡｣､･ﾞﾟ"
    U"ーｰ々〻ゝゞヽヾ‐–〜～"
    U"ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶｧｨｩｪｫｯｬｭｮ"
    U"\u3099\u309A\uFE0E\uFE0F";  // melt into the character before them
constexpr std::u32string_view kNeverLast = U"([{‘“«（［｛「『【〈《〔〖〘｟｢￥＄￡＃";

constexpr std::u32string_view kPauses = U"、。，．！？・）」』】";
constexpr std::u32string_view kParticles = U"はがをにでとものへやかね";

bool Has(std::u32string_view all, char32_t c) { return all.find(c) != all.npos; }
bool IsJapanese(char32_t c) { return c >= 0x2E80; }
bool IsHiragana(char32_t c) { return c >= U'\u3041' && c <= U'\u309F'; }
bool IsKanji(char32_t c) { return c >= U'\u4E00' && c <= U'\u9FFF'; }

// Particles and endings are written in hiragana: the next phrase begins with what isn't. But a single letter
// may hold a verb together, as in 切り替え, and お and ご belong to what follows, as in お試し.
bool EndsPhrase(std::u32string_view text, std::size_t next) {
  const auto isPolite = [&](std::size_t i) {
    return (text[i] == U'お' || text[i] == U'ご') && i + 1 < text.size() && IsKanji(text[i + 1]);
  };
  const char32_t before = text[next - 1];
  if (!IsHiragana(before) || isPolite(next - 1)) return false;
  if (IsHiragana(text[next])) return isPolite(next);
  return next < 2 || !IsKanji(text[next - 2]) || Has(kParticles, before);
}

}  // namespace

bool IsSpace(char32_t c) { return c == U' ' || c == U'\u3000' || c == U'\t'; }

LineEnding EndingBefore(std::u32string_view text, std::size_t next) {
  const char32_t before = text[next - 1], after = text[next];
  if (Has(kNeverFirst, after) || Has(kNeverLast, before)) return LineEnding::Never;
  if (IsSpace(after) || !(IsSpace(before) || IsJapanese(before) || IsJapanese(after)))
    return LineEnding::Within;
  if (Has(kPauses, before)) return LineEnding::Pause;
  return EndsPhrase(text, next) ? LineEnding::Phrase : LineEnding::Word;
}

}  // namespace engine
