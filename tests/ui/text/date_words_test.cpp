#include "ui/text/date_words.h"

#include <filesystem>
#include <fstream>
#include <sstream>

#include "tests/ui/text/text_world.h"

namespace {

struct DateWords : testing::Test, TextWorld {};

TEST_F(DateWords, FollowThePatternOfTheLanguage) {
  constexpr std::int64_t kTime = 1'709'305'200;  // midnight in Japan; the day depends on the time zone
  constexpr char kTexts[] = "DAY\tyyyy年M月d日\td MMM yyyy\n";
  auto& texts = Speak("Japanese", kTexts);
  EXPECT_THAT(ui::DateWords("DAY", kTime), testing::MatchesRegex("2024年3月[12]日"));
  texts.Setup("English");
  EXPECT_THAT(ui::DateWords("DAY", kTime), testing::MatchesRegex("[12] Mar 2024"));
}

// All texts with dates use the same form within a language.
TEST(DatePatterns, HaveOneFormALanguage) {
  int patterns = 0;
  for (const auto& file : std::filesystem::directory_iterator("assets/masterdata/MessageLocal")) {
    std::ifstream lines(file.path());
    for (std::string line; std::getline(lines, line);) {
      if (line.find("yyyy") == line.npos) continue;
      std::istringstream cells(line);
      std::string id, japanese, english;
      std::getline(std::getline(std::getline(cells, id, '\t'), japanese, '\t'), english, '\t');
      EXPECT_THAT(japanese, testing::MatchesRegex("yyyy年M月(d日( H:mm)?)?")) << id;
      EXPECT_THAT(english, testing::MatchesRegex("(d )?MMM yyyy(, H:mm)?")) << id;
      ++patterns;
    }
  }
  EXPECT_GT(patterns, 4);
}

}  // namespace
