#include "ui/text/time_left.h"

#include "tests/ui/text/text_world.h"

namespace {

struct TimeLeft : testing::Test, TextWorld {};

TEST_F(TimeLeft, IsOneNumberThatSaysEnough) {
  constexpr std::int64_t kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;
  Speak("English",
        "SYSTEM_TIME_UNIT_D\t\t d\nSYSTEM_TIME_UNIT_H\t\t h\n"
        "SYSTEM_TIME_UNIT_M\t\t min\nSYSTEM_TIME_UNIT_S\t\t s\n");
  const std::pair<std::int64_t, const char*> cases[] = {{3 * kDay - 1, "2 d"},
                                                        {2 * kDay, "48 h"},
                                                        {3 * kHour + 5, "3 h"},
                                                        {2 * kHour, "120 min"},
                                                        {89 * kMinute + 9, "89 min"},
                                                        {3 * kMinute, "3 min"},
                                                        {90, "90 s"},
                                                        {0, "0 s"},
                                                        {-5, "0 s"}};
  for (const auto& [seconds, words] : cases) EXPECT_EQ(ui::TimeLeftText(seconds), words);
}

TEST_F(TimeLeft, OfSomethingThatLastsIsExact) {
  Speak("English",
        "SYSTEM_TIME_UNIT_H\t\t h\nSYSTEM_TIME_UNIT_M\t\t min\n"
        "SYSTEM_TIME_HOURS_MINUTES\t\t[VALUE:0] h [VALUE:1] min\n");
  const std::pair<std::int64_t, const char*> cases[] = {
      {0, "0 min"}, {59, "59 min"}, {60, "1 h"}, {150, "2 h 30 min"}, {29'970, "499 h 30 min"}};
  for (const auto& [minutes, words] : cases) EXPECT_EQ(ui::DurationText(minutes), words);
}

}  // namespace
