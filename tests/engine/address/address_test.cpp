#include "engine/address/address.h"

#include <gtest/gtest.h>

namespace {

using engine::Escaped;
using engine::Unescaped;

TEST(Address, CarriesAnyTextAsOneOfItsParts) {
  const std::pair<std::string, const char*> cases[] = {
      {"", ""},
      {"Az09-_.~", "Az09-_.~"},
      {"12/../34?x", "12%2F..%2F34%3Fx"},
      {"a+b c&d=%20#", "a%2Bb%20c%26d%3D%2520%23"},
      {"名", "%E5%90%8D"},
      {std::string("a\0\n", 3), "a%00%0A"},
  };
  for (const auto& [text, escaped] : cases) {
    EXPECT_EQ(Escaped(text), escaped);
    EXPECT_EQ(Unescaped(escaped), text);
  }
  EXPECT_EQ(Unescaped("%5b1%5d+%zz%4"), "[1]+%zz%4") << "what isn't escaped stays";
}

}  // namespace
