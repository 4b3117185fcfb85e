#include "app/platform/options.h"

#include <gmock/gmock.h>

#include <stdexcept>

namespace app {
namespace {

Options Parse(std::vector<std::string> words) {
  std::vector<char*> pointers;
  for (std::string& word : words) pointers.push_back(word.data());
  return ParseOptions(pointers);
}

TEST(Options, AreReadFromTheCommandLine) {
  const Options o =
      Parse({"--start", "35.5,-139.25", "--window", "800x600", "--seconds", "2.5", "--track", "a b.gpx"});
  EXPECT_EQ(o.start, (engine::GeoPoint{35.5, -139.25}));
  EXPECT_EQ(o.window, glm::ivec2(800, 600));
  EXPECT_EQ(o.seconds, 2.5f);
  EXPECT_EQ(o.track, "a b.gpx");
}

TEST(Options, AGpsdMayBeNamed) {
  EXPECT_EQ(Parse({"--seconds", "1"}).gps, std::nullopt);
  EXPECT_EQ(Parse({"--gps"}).gps, "");
  EXPECT_EQ(Parse({"--gps", "--seconds", "1"}).seconds, 1);
  EXPECT_EQ(Parse({"--gps", "phone:2948", "--seconds", "1"}).gps, "phone:2948");
}

TEST(Options, TheToolsNeedAWordOfTheirOwn) {
  EXPECT_FALSE(Parse({"--gps"}).tools);
  const Options o = Parse({"--gps", "--tools", "--seconds", "1"});
  EXPECT_TRUE(o.tools);
  EXPECT_EQ(o.seconds, 1);
}

TEST(Options, AllRecordedWalksAreOpened) {
  EXPECT_EQ(LinksOf(Parse({"--walked", "README.md", "--walked", "packages.txt"})).size(), 2);
}

TEST(Options, AMistakeIsNamedWithItsOption) {
  const std::vector<std::string> cases[] = {
      {"--seconds", "abc"},     {"--seconds", "3x"},  {"--seconds", "-1"},         {"--seconds", "nan"},
      {"--start", "35.5"},      {"--start", "95,10"}, {"--window", "huge"},        {"--window", "10x10"},
      {"--assets", "no/where"}, {"--assets", "docs"}, {"--tables", "docs"},        {"--track"},
      {"--walked", "a.gpx"},    {"--colour", "red"},  {"--data-dir", "README.md"},
  };
  for (const auto& words : cases) {
    try {
      Parse(words);
      ADD_FAILURE() << testing::PrintToString(words);
    } catch (const std::invalid_argument& error) {
      EXPECT_THAT(error.what(), testing::HasSubstr(words.front()));
    }
  }
}

}  // namespace
}  // namespace app
