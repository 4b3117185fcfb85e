#include "screens/destinations/inbox.h"
#include "engine/canvas/toggle.h"
#include "screens/inbox/letter_row.h"
#include "server/post.h"
#include "state/game/session/bag.h"
#include "state/game/session/notes.h"
#include "state/game/session/wallet.h"
#include "tests/wiring/items.h"
#include "tests/wiring/on_the_map.h"
#include "ui/lists/list_view.h"
#include "ui/roots/waiting.h"
#include "ui/widgets/sort_filter.h"

namespace wiring {
namespace {

using screens::LetterRow;

// The server sends letters while the player looks at the box.
struct Inbox : OnTheMap {
  // Waits for the first painted blocks, as they bring a new rank and a message about it.
  Inbox() {
    game.RunUntil([&] { return game.state->work.playerWork()->rankExp() > 0; });
    RunUntilMap();
  }

  void SendMessages(int count, const std::string& title) {
    ChangeOnServer([&](server::Call& call) {
      for (int i = 0; i < count; ++i) SendMessage(call, {title, title}, {"text", "text"}, {.stones = 1});
    });
  }
  void Open(const app::SequenceManager::Destination& box) {
    game.flow().RequestChange(box, true, false);
    game.RunUntil([&] { return game.IsOpen(box.name) && IsFree(); });
  }
  static bool IsFree() { return !ui::BackKey::instance()->isLocked(); }
  static ui::ListView& List() { return *ui::UIRoot::FindRoot("Root Main")->GetInChildren<ui::ListView>(); }
  static int Count() { return List().count(); }
  static std::vector<LetterRow*> Rows() { return List().object().GetAllInChildren<LetterRow>(); }
  std::int64_t Stones() { return game.state->work.wallet().walkStone(); }
  // Closes the window that opens, and returns its words.
  std::string Read() {
    game.RunUntil([&] { return game.CanPress(); });
    const std::string words = game.Words();
    game.RunUntil([&] { return game.Press(), game.InWindows<engine::Button>().empty() && IsFree(); });
    return words;
  }
};

TEST_F(Inbox, TakesTheGiftsOfAllMessagesInOneTapOnce) {
  ChangeOnServer([](server::Call& call) { SendMessage(call, {"a", "a"}, {"", ""}, {.notes = 2}); });
  Open(screens::MyMessageBox());
  const auto stones = Stones();
  const auto notes = game.state->work.notes().remainCount();
  ButtonOfScreen("ButtonTakeAll").Click();
  ButtonOfScreen("ButtonTakeAll").Click();
  const std::string words = Read();
  EXPECT_THAT(words, testing::AllOf(testing::HasSubstr("×100"), testing::HasSubstr("×2")));
  EXPECT_EQ(Stones(), stones + 100);
  EXPECT_EQ(game.state->work.notes().remainCount(), notes + 2);
  for (const LetterRow* row : Rows()) EXPECT_FALSE(row->m_ButtonTake->interactable());
  EXPECT_FALSE(ButtonOfScreen("ButtonTakeAll").interactable());
}

TEST_F(Inbox, OpensWhereSomethingWaits) {
  Open(screens::MyMessageBox());
  EXPECT_EQ(Rows()[0]->m_TextTitle->text(), "ようこそ！");
  ButtonOfScreen("ButtonTakeAll").Click();
  Read();
  GoBack();
  RunUntilMap();
  Open(screens::MyMessageBox());
  EXPECT_EQ(Rows()[0]->m_TextTitle->text(), "あゆみ石") << "a present";
}

TEST_F(Inbox, ReadsAMessageOnce) {
  SendMessages(1, "title");
  Open(screens::MyMessageBox());
  game.RunUntil([] { return !Rows().empty(); });
  EXPECT_TRUE(Rows()[0]->m_NewMark->activeSelf());
  Rows()[0]->m_ButtonRead->Click();
  EXPECT_THAT(Read(), testing::HasSubstr("titletext"));
  EXPECT_FALSE(Rows()[0]->m_NewMark->activeSelf());
  EXPECT_TRUE(Rows()[0]->m_ButtonTake->interactable()) << "its gift is still there";
}

// A new message at the top moves all others. No letter may be missing or appear twice.
TEST_F(Inbox, PagesFollowWhileTheBoxGrows) {
  SendMessages(70, "old");
  Open(screens::MyMessageBox());
  ASSERT_EQ(Count(), 71);
  ChangeOnServer([](server::Call& call) {
    call.now += 10;
    SendMessage(call, {"new", "new"}, {"", ""}, {});
  });
  const auto areThere = [] {
    const auto rows = Rows();
    return !rows.empty() && std::ranges::all_of(rows, [](auto* row) { return row->m_Content->activeSelf(); });
  };
  for (const float place : {.5f, 0.f, 1.f}) {
    List().m_ScrollRect->SetNormalizedPosition(place, 1);
    for (int i = 0; i < 5; ++i) game.engine.Step(game.kFrame);
    game.RunUntil(areThere);
  }
  EXPECT_EQ(Count(), 72);
  EXPECT_EQ(Rows()[0]->m_TextTitle->text(), "new");
}

TEST_F(Inbox, SaysWhichPresentsDidNotFitAndKeepsThem) {
  constexpr int kMost = 99;
  ChangeOnServer(
      [](server::Call& call) { SendPresent(call, {"a", "a"}, {.item = kPaint, .count = kMost + 1}, 7); });
  Open(screens::PresentBox());
  ASSERT_EQ(Count(), 2);
  const auto stones = Stones();
  ButtonOfScreen("ButtonTakeAll").Click();
  EXPECT_THAT(Read(), testing::AllOf(testing::HasSubstr("×50受け取りました。"),
                                     testing::HasSubstr("これ以上は持てません")));
  EXPECT_EQ(Stones(), stones + 50);
  game.RunUntil([] { return Count() == 1; });
}

// After enlarging the item box, the player doesn't have to ask for the present again.
TEST_F(Inbox, APresentComesOnceThereIsRoomForIt) {
  ChangeOnServer([](server::Call& call) {
    call.player().inventory = 0;
    SendPresent(call, {"a", "a"}, {.item = kCandy, .count = 1}, 7);
    SendPresent(call, {"b", "b"}, {.item = kCloth, .count = 1}, 7);
  });
  Open(screens::PresentBox());
  ASSERT_EQ(Count(), 3);
  ButtonOfScreen("ButtonTakeAll").Click();
  game.RunUntil([&] { return game.Press(), Count() == 0 && game.Words().empty() && IsFree(); });
  EXPECT_EQ(game.state->work.bag().Find(kCandy)->bagCount, 1);
}

TEST_F(Inbox, APresentForWhichNobodyWaitsAnyLongerGoesWithAWord) {
  std::vector<std::string> news;
  const auto listener =
      ui::Waiting::onNews.Add([&](const std::string& textId, const auto&) { news.push_back(textId); });
  Open(screens::PresentBox());
  const auto stones = Stones();
  server.Misbehave(
      {.kind = server::Fault::LateAnswer, .path = "/receive2", .delay = std::chrono::seconds(1)});
  game.RunUntil([] { return !Rows().empty(); });
  Rows()[0]->m_ButtonTake->Click();
  game.RunUntil([] { return ui::Waiting::isAny(); });
  ui::Waiting::LeaveAll();
  EXPECT_TRUE(Rows()[0]->m_ButtonTake->interactable());
  game.RunUntil([] { return Count() == 0; });
  EXPECT_EQ(Stones(), stones + 50);
  EXPECT_THAT(news, testing::ElementsAre("LOG_LATE_PRESENT"));
  ui::Waiting::onNews.Remove(listener);
}

TEST_F(Inbox, PresentsStandInTheChosenOrder) {
  ChangeOnServer([](server::Call& call) {
    call.now += 10;
    SendPresent(call, {"a", "a"}, {.item = 500001000, .count = 1}, 7);
  });
  Open(screens::PresentBox());
  game.RunUntil([] { return !Rows().empty(); });
  ASSERT_NE(Rows()[0]->m_TextTitle->text(), "あゆみ石");
  ButtonOfScreen("ButtonSort").Click();
  game.RunUntil([] { return IsFree(); });
  auto& panel = *ui::UIRoot::FindRoot("Root Foreground")->GetInChildren<ui::SortFilter>();
  panel.m_Toggles[1]->Set(true);
  panel.OnClickClose();
  game.RunUntil([] { return !Rows().empty() && Rows()[0]->m_TextTitle->text() == "あゆみ石"; });
  game.RunUntil([&] { return game.InWindows<ui::SortFilter>().empty(); });
  ButtonOfScreen("ButtonSort").Click();
  auto& choice = *game.InWindows<ui::SortFilter>().at(0)->m_Toggles[0];
  choice.Select();  // as a tap does
  choice.Set(true);
  int frame = 0;
  game.RunUntil([&] {
    if (++frame % 10 == 0) game.PressReturn();
    return !Rows().empty() && Rows()[0]->m_TextTitle->text() != "あゆみ石";
  });
}

TEST_F(Inbox, PresentsOfPastDaysAreGone) {
  ChangeOnServer([](server::Call& call) { SendPresent(call, {"a", "a"}, {.stones = 5}, -1); });
  Open(screens::PresentBox());
  EXPECT_EQ(Count(), 1) << "only the one of the welcome";
}

}  // namespace
}  // namespace wiring
