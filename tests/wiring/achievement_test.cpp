#include "screens/destinations/achievement.h"
#include "screens/progress/progress_page.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/on_the_map.h"
#include "ui/roots/waiting.h"

namespace wiring {
namespace {

using screens::ProgressPage;
using screens::ProgressRow;

struct Achievements : OnTheMap {
  Achievements() {
    game.RunUntil([&] { return game.state->work.playerWork()->rankExp() > 0; });  // waits for a painted block
    RunUntilMap();  // waits until all messages have been read
    game.flow().RequestChange(screens::Achievement(), true, false);
    game.RunUntil([&] { return game.IsOpen("Achievement") && !Rows().empty(); });
    game.RunUntil([] { return !ui::BackKey::instance()->isLocked(); });
  }
  static std::vector<ProgressRow*> Rows() {
    return ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<ProgressRow>();
  }
  void GoBack() {
    ui::BackKey::instance()->PressBackKey();
    RunUntilMap();
  }
  static std::string Badge() {
    const auto* page = ui::UIRoot::FindRoot("Root Main")->GetInChildren<ProgressPage>();
    const auto& badge = page->m_Tabs[0].badge;
    return badge->object().parent()->activeSelf() ? badge->text() : "";
  }
  std::int64_t Stones() { return game.state->work.wallet().walkStone(); }
};

TEST_F(Achievements, GiveTheirRewardsOnceInOneTap) {
  const auto stones = Stones();
  EXPECT_EQ(Badge(), "1");
  Rows().front()->m_ButtonGet->Click();
  EXPECT_FALSE(TakesTouches()) << "until the answer";
  game.RunUntil([&] { return game.CanPress(); });
  EXPECT_EQ(Stones(), stones + 5);
  EXPECT_EQ(Badge(), "");
  EXPECT_TRUE(Rows().front()->m_CompleteMark->activeSelf());
  EXPECT_FALSE(ButtonOfScreen("Button").isUsable()) << "nothing is left";
  game.RunUntil([&] { return game.Press(), game.InWindows<engine::Button>().empty(); });
  // When the page is shown again, completed goals have moved to the end.
  auto& tabs = ui::UIRoot::FindRoot("Root Main")->GetInChildren<ProgressPage>()->m_Tabs;
  for (const int tab : {1, 0}) tabs[tab].toggle->Set(true);
  EXPECT_FALSE(Rows().front()->m_CompleteMark->activeSelf());
}

TEST_F(Achievements, ATapOnOneTellsWhatItBrings) {
  Rows().front()->m_ButtonRow->Click();
  game.RunUntil([&] { return game.CanPress(); });
  EXPECT_THAT(game.Words(), testing::AllOf(testing::HasSubstr("あゆみ石"), testing::HasSubstr("×5")));
  EXPECT_EQ(Badge(), "1") << "it is still to be received";
}

TEST_F(Achievements, ARewardForWhichNobodyWaitsAnyLongerIsSeenAsReceived) {
  server.Misbehave(
      {.kind = server::Fault::LateAnswer, .path = "/receive", .delay = std::chrono::milliseconds(500)});
  const auto stones = Stones();
  Rows().front()->m_ButtonGet->Click();
  ui::Waiting::LeaveAll();
  EXPECT_FALSE(Rows().front()->m_CompleteMark->activeSelf());
  game.RunUntil([] { return Rows().front()->m_CompleteMark->activeSelf(); });
  EXPECT_EQ(Badge(), "");
  EXPECT_EQ(Stones(), stones + 5);
}

TEST_F(Achievements, BetweenTwoEventsTheirTabNamesTheDayOfTheNext) {
  GoBack();
  server.Misbehave({.kind = server::Fault::Omit, .path = "/my/unlockStatuses", .part = "values"});
  game.flow().RequestChange(screens::Achievement(), true, false);
  RunUntilCalm("Achievement");
  auto& page = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<ProgressPage>();
  page.m_Tabs[3].toggle->Set(true);
  game.RunUntil([&] { return page.m_List->m_EmptyMessage->object().activeSelf(); });
  for (int frame = 0; frame < 3; ++frame) game.engine.Step(game.kFrame);
  const std::string words = ui::ClientText("ACHIEVEMENT_NEXT_EVENT");
  EXPECT_EQ(page.m_List->m_EmptyMessage->text().substr(0, words.find('[')), words.substr(0, words.find('[')));
}

TEST_F(Achievements, OpenWhereSomethingWaitsAndGiveAllRewardsInOneTap) {
  constexpr int kElsewhere = 5;
  const auto isOpen = [](int tab) {
    return ui::UIRoot::FindRoot("Root Main")->GetInChildren<ProgressPage>()->m_Tabs[tab].toggle->isOn();
  };
  const auto open = [&](int days) {
    GoBack();
    ChangeOnServer([&](server::Call& call) { call.player().counters[server::Counter::LoginCount] = days; });
    game.flow().RequestChange(screens::Achievement(), true, false);
    RunUntilCalm("Achievement");
  };
  open(3);
  EXPECT_TRUE(isOpen(0));
  const auto stones = Stones();
  ButtonOfScreen("Button").Click();
  game.RunUntil([&] { return game.CanPress(); });
  EXPECT_EQ(Stones(), stones + 2 * 5) << "of two tabs";
  EXPECT_THAT(game.Words(), testing::HasSubstr("×10"));
  EXPECT_EQ(Badge(), "");
  game.RunUntil([&] { return game.Press(), game.InWindows<engine::Button>().empty(); });
  RunUntilCalm("Achievement");
  open(7);
  EXPECT_TRUE(isOpen(kElsewhere));
}

}  // namespace
}  // namespace wiring
