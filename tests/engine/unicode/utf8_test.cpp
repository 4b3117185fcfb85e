#include "engine/unicode/utf8.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Utf8, InvalidBytesReadAsReplacementCharacters) {
  const std::pair<std::string, std::u32string> cases[] = {
      {"aé日😀", U"aé日😀"},
      {"a\xff"
       "b",
       U"a\uFFFDb"},
      {"\xe6\x97", U"\uFFFD"},  // a character whose last byte is missing
      {"\xe6\x97"
       "a",
       U"\uFFFD"
       U"a"},
      {"\xc0\xaf", U"\uFFFD\uFFFD"},            // overlong encoding of a slash
      {"\xed\xa0\x80", U"\uFFFD\uFFFD\uFFFD"},  // half of a surrogate pair
      {"\xf4\x90\x80\x80", U"\uFFFD\uFFFD\uFFFD\uFFFD"},
  };
  for (const auto& [bytes, read] : cases) {
    EXPECT_EQ(DecodeUtf8(bytes), read);
    EXPECT_EQ(CountCharacters(bytes), read.size());
  }
  EXPECT_EQ(EncodeUtf8(DecodeUtf8("aé日😀")), "aé日😀");
}

TEST(Utf8, TrimTakesAwayWhatNobodySees) {
  const std::pair<std::string_view, std::string_view> cases[] = {
      {"", ""},
      {" \t\n", ""},
      {"\u3000\u3000", ""},
      {"\u200B\u00A0\u3164", ""},  // zero-width space, no-break space, filler
      {"\u3000山田 太郎 \n", "山田 太郎"},
      {"a", "a"},
  };
  for (const auto& [text, rest] : cases) EXPECT_EQ(Trim(text), rest);
}
