#include "framework/text/numbers.h"

#include <gtest/gtest.h>

namespace framework {
namespace {

TEST(Numbers, AreGroupedForPeople) {
  const struct {
    double value;
    int decimals;
    const char* text;
  } cases[] = {{0, 0, "0"},
               {999, 0, "999"},
               {1000, 0, "1,000"},
               {1234567, 0, "1,234,567"},
               {2.5, 0, "3"},
               {-2.5, 0, "-3"},
               {-0.4, 0, "0"},
               {12.345, 1, "12.3"},
               {12.25, 1, "12.3"},
               {1234.5678, 2, "1,234.57"},
               {999999.96, 1, "1,000,000.0"},
               {-1234.5, 1, "-1,234.5"}};
  for (const auto& c : cases) EXPECT_EQ(GroupDigits(c.value, c.decimals), c.text);
}

TEST(Numbers, AreReadAsAWholeOrNotAtAll) {
  EXPECT_EQ(ReadNumber("12", -1), 12);
  EXPECT_EQ(ReadNumber("-3.5", 0.), -3.5);
  for (const char* text : {"", " 1", "1 ", "1.5", "99999999999"}) EXPECT_EQ(ReadNumber(text, -1), -1) << text;
}

}  // namespace
}  // namespace framework
