/*
 * Converts between UTF-8 bytes and code points, and counts and trims characters. Decoding,
 * counting and trimming all step through the bytes with Next, so they agree on where a character
 * ends and how broken input is split. Encoding writes the replacement character for surrogates and
 * values above U+10FFFF.
 */
#include "engine/unicode/utf8.h"

#include <algorithm>

namespace engine {

namespace {

constexpr char32_t kReplacement = 0xFFFD;

// Reads one character and moves on. An invalid sequence ends before the first byte that can't belong to it.
char32_t Next(std::string_view text, std::size_t& i) {
  const auto byte = [&](std::size_t at) { return static_cast<unsigned char>(text[at]); };
  const unsigned char lead = byte(i++);
  if (lead < 0x80) return lead;
  const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
  if (lead < 0xC2 || lead > 0xF4) return kReplacement;
  // The mask keeps five, four or three bits of the lead byte for one, two or three more bytes. E3
  // 81 82 gives 3, then 0xC1, then 0x3042.
  char32_t c = lead & (0x3F >> more);
  for (int n = 0; n < more; ++n) {
    // The second byte also rules out overlong forms, surrogates and what lies beyond the last character.
    const unsigned char low = n > 0 ? 0x80 : lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    const unsigned char high = n > 0 ? 0xBF : lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    // The unfitting byte is not consumed but read again as a lead: E3 81 41 gives one replacement
    // character, then 'A'.
    if (i == text.size() || byte(i) < low || byte(i) > high) return kReplacement;
    c = c << 6 | (byte(i++) & 0x3F);
  }
  return c;
}

bool IsSeen(char32_t c) {
  constexpr std::u32string_view kBlanks = U"\u007F\u0085\u00A0\u1680\u3000\u3164\uFEFF\uFFA0";
  return c > U' ' && !(c >= 0x2000 && c <= 0x200F) && !(c >= 0x2028 && c <= 0x202F) &&
         !(c >= 0x205F && c <= 0x206F) && kBlanks.find(c) == kBlanks.npos;
}

}  // namespace

void DecodeUtf8(std::string_view text, std::u32string& result) {
  result.clear();
  for (std::size_t i = 0; i < text.size();) result.push_back(Next(text, i));
}

std::u32string DecodeUtf8(std::string_view text) {
  std::u32string result;
  DecodeUtf8(text, result);
  return result;
}

std::string EncodeUtf8(std::u32string_view text) {
  std::string result;
  for (char32_t c : text) {
    if (c > 0x10FFFF || (c >= 0xD800 && c < 0xE000)) c = kReplacement;
    if (c < 0x80) {
      result += static_cast<char>(c);
      continue;
    }
    const int more = c < 0x800 ? 1 : c < 0x10000 ? 2 : 3;
    // The shift leaves the length marker in the low byte: 0xC0, 0xE0 or 0xF0 for one, two or three
    // more bytes.
    result += static_cast<char>((0xFF00 >> (more + 1) & 0xFF) | c >> 6 * more);
    for (int n = more - 1; n >= 0; --n) result += static_cast<char>(0x80 | (c >> 6 * n & 0x3F));
  }
  return result;
}

std::size_t CountCharacters(std::string_view text) {
  std::size_t count = 0;
  for (std::size_t i = 0; i < text.size(); ++count) Next(text, i);
  return count;
}

std::string_view Trim(std::string_view text) {
  // Both start at the end, so that text without a visible character gives an empty view.
  std::size_t first = text.size(), last = first;
  for (std::size_t i = 0; i < text.size();) {
    const std::size_t begin = i;
    if (!IsSeen(Next(text, i))) continue;
    first = std::min(first, begin);
    last = i;
  }
  return text.substr(first, last - first);
}

}  // namespace engine
