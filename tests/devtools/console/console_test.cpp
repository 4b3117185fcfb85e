/*
 * Checks how the console lists what was logged through spdlog. The lines are held by LogKeeper,
 * which outlives a single test, while the console is a view that takes them in as the engine
 * steps.
 */
#include "devtools/console/console.h"

#include <gmock/gmock.h>
#include <spdlog/spdlog.h>

#include "engine/canvas/ui.h"

namespace devtools {
namespace {

using testing::ElementsAre;

struct ConsoleTest : testing::Test {
  ConsoleTest() {
    // Drops the lines of earlier tests and of the engine's own start, as the tests compare the
    // whole list.
    LogKeeper::instance().Clear();
    console.SetShown(true);
  }
  std::vector<std::string> Shown() {
    engine.Step(.1f);
    std::vector<std::string> texts;
    for (const LogLine& line : console.lines()) texts.push_back(line.text);
    return texts;
  }
  engine::Engine engine;
  engine::Ui ui;
  Console& console = CreateConsole();
};

TEST_F(ConsoleTest, ShowsTheNewestFirstAndHidesAKindWithoutLosingIt) {
  spdlog::info("a step");
  spdlog::warn("a puddle");
  spdlog::info("another step");
  EXPECT_THAT(Shown(), ElementsAre("another step", "a puddle", "a step"));
  console.SetKindShown(LogKind::Info, false);
  EXPECT_THAT(Shown(), ElementsAre("a puddle"));
  // Logged while its kind is hidden, this line must still turn up later.
  spdlog::info("the last step");
  console.SetKindShown(LogKind::Info, true);
  EXPECT_THAT(Shown(), ElementsAre("the last step", "another step", "a puddle", "a step"));
  LogKeeper::instance().Clear();
  EXPECT_THAT(Shown(), ElementsAre());
}

TEST_F(ConsoleTest, ATapShowsAWholeLineUpToALimit) {
  spdlog::info("first\n{}", std::string(20000, 'x'));
  // Called for its engine step, which gives the list its row to click.
  Shown();
  console.m_List->object().GetInChildren<engine::Button>()->Click();
  EXPECT_TRUE(console.m_Detail->object().activeInHierarchy());
  // The logged text has 6 + 20000 characters, so it must have been cut.
  EXPECT_EQ(console.m_Detail->text().size(), LogKeeper::kLongestLine);
}

}  // namespace
}  // namespace devtools
