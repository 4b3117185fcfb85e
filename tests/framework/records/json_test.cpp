/*
 * Fixes the JSON form of records in both directions, down to the single character. Writing has one
 * form per value, while reading accepts a few others, leaves defaults in place for what is absent
 * and throws JsonError for what doesn't fit. The records come from samples.h, and their defaults
 * and member order are part of the expected texts. Many checks compare two values through their
 * written text, so they rely on the first test.
 */
#include "framework/records/json.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "tests/framework/records/samples.h"

namespace framework {
namespace {

using namespace samples;

// Deduces the type of the record, which Json<T> would need spelled out.
template <class T>
std::string Text(const T& value) {
  return Json<T>::Serialize(value);
}

TEST(Json, WritesEveryValueInOneForm) {
  using Limits = std::numeric_limits<std::int64_t>;
  const struct {
    std::string written, expected;
  } cases[] = {
      {Text(true), "true"},
      {Text(std::int8_t{-7}), "-7"},
      {Text(std::optional<int>()), "null"},
      // Integers that a double can't hold are written as text.
      {Text(std::int64_t{1650000000123}), "1650000000123"},
      {Text(std::int64_t{1} << 53), "9007199254740992"},
      {Text((std::int64_t{1} << 53) + 1), "\"9007199254740993\""},
      {Text(Limits::min()), "-9223372036854775808"},
      {Text(Limits::max()), "\"9223372036854775807\""},
      {Text(std::numeric_limits<std::uint64_t>::max()), "\"18446744073709551615\""},
      // Doubles are written with 15 digits, at most 15 of them decimals.
      {Text(0.1 + 0.2), "0.3"},
      {Text(35.681236999999998), "35.681237"},
      {Text(139.76712345678912), "139.767123456789"},
      {Text(0.0001), "0.0001"},
      {Text(0.00001), "1E-05"},
      {Text(1e-16), "0"},
      {Text(-1e-17), "0"},
      {Text(123456789012345.0), "123456789012345"},
      {Text(1e15), "1E+15"},
      {Text(std::nan("")), "null"},
      {Text(HUGE_VAL), "null"},
      {Text(0.1f), "0.1"},
      {Text(16777217.f / 3), "5592405.5"},  // seven digits would be too few to restore it
      {Text(1e-5f), "1E-05"},
      {Text(Pace::Walk), "\"Walk\""},
      {Text(static_cast<Shown>(5)), "\"Map, Notes\""},
      {Text(static_cast<Shown>(8)), "\"8\""},
      {Text(std::string("a\t\"<\\あ\x01\x7F")), R"("a\t\"\u003C\\\u3042\u0001\u007F")"},
      {Text(std::string("😀\xFF")), R"("\uD83D\uDE00\uFFFD")"},
      {Text(std::chrono::sys_seconds(std::chrono::seconds(1650000000))), "\"2022-04-15T05:20:00Z\""},
      {Text(std::chrono::sys_seconds(std::chrono::sys_days(std::chrono::year(1) / 1 / 1))),
       "\"0001-01-01T00:00:00Z\""},
      {Text(std::vector<std::uint8_t>{0, 255}), "[0,255]"},
      {Text(Sample()), R"({"n":null,"a":"x","inner":{"z":true},"list":[1,2],"b":2})"},
      {Text(Nothing()), "{}"},
      {Text(Reply<Nothing>{{}, Nothing()}), R"({"data":{},"b":2})"},
  };
  for (const auto& c : cases) EXPECT_EQ(c.written, c.expected);
}

TEST(Json, ReadsBackWhatItWrites) {
  // The values are chosen to be lost easily: an integer that needs the quoted form, a float that
  // needs eight digits, text outside ASCII and an absent element in the middle of a list.
  Everything record{std::numeric_limits<std::int64_t>::max(),
                    139.767125,
                    16777217.f / 3,
                    Pace::Walk,
                    Pace::Walk,
                    "東京 \"<",
                    {1, 255},
                    std::chrono::sys_seconds(std::chrono::seconds(1)),
                    {1, std::nullopt, -128},
                    {},
                    Inner{false}};
  // Added against the alphabet, to show that the order of insertion survives.
  record.results["second"] = "2";
  record.results["first"] = "";
  const std::string text = Text(record);
  const auto back = Json<Everything>::Deserialize(text);
  ASSERT_TRUE(back);
  // Covers every member at once, but a loss in the first writing would go unnoticed. The checks
  // below compare with the original values for that reason.
  EXPECT_EQ(Text(*back), text);
  EXPECT_EQ(back->count, record.count);
  EXPECT_EQ(back->latitude, record.latitude);
  EXPECT_EQ(back->radius, record.radius);
  EXPECT_EQ(back->name, record.name);
  EXPECT_EQ(back->levels, record.levels);
  EXPECT_EQ(back->results.PairAt(0).first, "second");
}

TEST(Json, ReadsTheLargestInteger) {
  constexpr std::uint64_t largest = std::numeric_limits<std::uint64_t>::max();
  EXPECT_EQ(Json<std::uint64_t>::Deserialize(Text(largest)), largest);
  // The bare number is accepted as well. It must not pass through a double, which would round it
  // up to 2^64.
  EXPECT_EQ(Json<std::uint64_t>::Deserialize("18446744073709551615"), largest);
}

TEST(Json, LeavesWhatTheTextLacks) {
  // Names are case-sensitive, so "Count" is as unknown as "unknown" and is skipped. A null keeps
  // the default, the second "levels" replaces the first instead of adding to it, and an empty
  // "inner" creates the part with its defaults.
  const auto record = Json<Everything>::Deserialize(
      R"( {"unknown":{"count":5,"list":[[{}]]},"Count":6,"name":null,"levels":[3],"levels":[4],"inner":{}} )");
  ASSERT_TRUE(record);
  EXPECT_EQ(record->count, 0);
  EXPECT_EQ(record->name, "unnamed");
  EXPECT_EQ(record->levels.size(), 1u);
  EXPECT_TRUE(record->inner && record->inner->z);
  // A text of null is no error but gives no record.
  EXPECT_FALSE(Json<Everything>::Deserialize("null"));
}

TEST(Json, ReadsOtherFormsOfAValue) {
  // Each text has to give the same record as the plain form beside it. In the times, 14:20 at
  // +09:00 is 05:20 in UTC, the fraction of a second is dropped, and a time without a zone is
  // taken as UTC.
  const struct {
    const char *text, *same;
  } cases[] = {
      {R"({"pace":1})", R"({"pace":"Walk"})"},
      {R"({"count":"12"})", R"({"count":12})"},
      {R"({"count":12.0})", R"({"count":12})"},
      {R"({"latitude":35})", R"({"latitude":3.5e1})"},
      {R"({"time":"2022-04-15T14:20:00.123+09:00"})", R"({"time":"2022-04-15T05:20:00Z"})"},
      {R"({"time":"0001-01-01T00:00:00"})", R"({"time":"0001-01-01T00:00:00Z"})"},
      {R"({"time":"2022-04-15T05:20:00"})", R"({"time":"2022-04-15T05:20:00Z"})"},
  };
  for (const auto& c : cases) {
    const std::string text = Text(Json<Everything>::Deserialize(c.text));
    EXPECT_EQ(text, Text(Json<Everything>::Deserialize(c.same)));
    // Without this a value ignored on both sides would pass, as two default records are equal.
    EXPECT_NE(text, Text(Everything())) << c.text;
  }
}

TEST(Json, RefusesWhatDoesNotFit) {
  // Several numbers are just outside their type: 9223372036854775808 is one more than an int64
  // holds, 128 is too large for an int8, and 1e39 exceeds a float. An integer may be quoted, but
  // only without a space or any other addition, and a quoted double is refused.
  for (const char* text : {
           "",
           "{",
           "{} {}",
           "<html>",
           "[]",
           "5",
           R"({"count":true})",
           R"({"count":9223372036854775808})",
           R"({"count":1e300})",
           R"({"count":"12 "})",
           R"({"count":""})",
           R"({"count":"9223372036854775808"})",
           R"({"count":"99999999999999999999"})",
           R"({"levels":[128]})",
           R"({"levels":{}})",
           R"({"data":[-1]})",
           R"({"radius":1e39})",
           R"({"latitude":1e999})",
           R"({"latitude":"35"})",
           R"({"pace":"Run"})",
           R"({"name":5})",
           R"({"time":"2022-02-30T00:00:00Z"})",
           R"({"time":"yesterday"})",
           R"({"results":[]})",
           "{\"name\":\"\xFF\"}",
       }) {
    EXPECT_THROW(Json<Everything>::Deserialize(text), JsonError) << text;
  }
}

TEST(Json, HoldsTheDepth) {
  Tree tree;
  // Twelve steps around an empty tree make 13 objects and 13 lists, 26 levels in all and one too
  // many. The first child has 24 and passes.
  for (int i = 0; i < 12; ++i) tree = {{tree}};  // each step adds an object and a list
  // Tree contains itself as a type, but only the nesting of values counts.
  EXPECT_NO_THROW(Json<std::vector<Tree>>::Serialize({}));
  EXPECT_NO_THROW(Text(tree.children[0]));
  try {
    Text(tree);
    FAIL();
  } catch (const JsonError& error) {
    EXPECT_STREQ(error.what(), "The maxiumum depth of 25 was exceeded. Check for cycles in object graph.");
  }
}

}  // namespace
}  // namespace framework
