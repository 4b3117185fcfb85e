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

bool IsJapanese(char32_t c) { return c >= 0x2E80; }

}  // namespace

bool IsSpace(char32_t c) { return c == U' ' || c == U'\u3000' || c == U'\t'; }

bool MayPart(char32_t before, char32_t next) {
  return kNeverFirst.find(next) == kNeverFirst.npos && kNeverLast.find(before) == kNeverLast.npos;
}

bool IsBetweenWords(char32_t before, char32_t next) {
  return !IsSpace(next) && (IsSpace(before) || IsJapanese(before) || IsJapanese(next));
}

}  // namespace engine
