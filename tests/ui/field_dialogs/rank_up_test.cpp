#include "tests/ui/field_dialogs/field_world.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/logs/ui_initializer.h"

namespace ui {
namespace {

using testing::ElementsAre, testing::HasSubstr;

class RankUpTest : public DialogWorld {
 protected:
  void Show(int from, int to) {
    RankUpDialog::Show(
        from, to, [this](int rank) { calls.push_back("rank " + std::to_string(rank)); }, Note("over"),
        Note("circle"));
  }
  static std::string Words() {
    std::string words;
    for (const auto* window : Windows()) {
      if (const auto* ranks = window->Get<RankUpDialog>()) words = ranks->m_MessageText->text();
    }
    std::erase(words, '\n');
    return words;
  }
  state::Game& game = AddFieldWorld();
};

TEST_F(RankUpTest, TellsAllThatTheRanksBring) {
  engine::Object::Create("map").Add<UIInitializer>(game.work);
  AcquisitionLogManager::instance()->onValueAdded.Add([this](auto) { calls.push_back("stones"); });
  Show(6, 8);
  Settle();
  for (const char* news :
       {"ランク8になりました！", "最大WPが100増えて550に！", "サークルを大きく広げられます",
        "「広げる」をタップ", "自動ペイントを買えます", "メニューの"})
    EXPECT_THAT(Words(), HasSubstr(news));
  EXPECT_THAT(calls, ElementsAre("stones", "rank 8", "circle"));
  PressBack();
  Settle();
  EXPECT_EQ(calls.back(), "over");
  EXPECT_TRUE(Shows("あゆみ石 ×20")) << "where the window was";
  Show(1, 8);  // too much to read at once
  std::string pages;
  for (int page = 0; page < 5; ++page) {
    Settle();
    pages += Words();
    EXPECT_NE(calls.back(), "over");
    PressBack();
  }
  EXPECT_EQ(calls.back(), "over");
  for (const char* news : {"最大WPが200増えて550に！", "書きとめて", "私有地などには入らずに", "実って",
                           "メニューから開けます", "一気に届きます", "「広げる」をタップ", "メニューの"})
    EXPECT_THAT(pages, HasSubstr(news));
}

TEST_F(RankUpTest, OneThatIsGainedMeanwhileIsToldInTheSameWindow) {
  Show(6, 7);
  Settle();
  RankUpDialog::Add(8);
  RankUpDialog::Add(8);
  EXPECT_THAT(Words(), HasSubstr("あゆみ石を20個"));
  PressReturn();
  Settle();
  EXPECT_THAT(calls, ElementsAre("rank 7", "rank 8", "circle", "over"));
  RankUpDialog::Add(9);
  EXPECT_THAT(Windows(), testing::IsEmpty());

  Show(1, 4);
  Settle();
  PressBack();
  const std::string page = Words();
  RankUpDialog::Add(5);
  EXPECT_EQ(Words(), page) << "the player is reading it";
  PressBack();
  PressBack();
  EXPECT_THAT(Words(), testing::AllOf(HasSubstr("ランク5に"), HasSubstr("スタンプラリー")));
}

TEST_F(RankUpTest, ADoubleTapTurnsOnePage) {
  Show(1, 8);
  Settle();
  PressBack();
  PressBack();
  Frames();
  const auto corners = engine::RectOf(Buttons().at("次へ")->object()).corners();
  std::set<std::string> read;
  for (const bool pressed : {true, false, true, false}) {
    ui.events.Feed({.position = (corners[0] + corners[2]) / 2.f, .pressed = pressed});
    Frames();
    read.insert(Words());
  }
  EXPECT_THAT(read, testing::SizeIs(2));
}

TEST_F(RankUpTest, WithoutANewRankItIsOverAtOnce) {
  Show(6, 6);
  EXPECT_THAT(calls, ElementsAre("over"));
  EXPECT_THAT(Windows(), testing::IsEmpty());
}

// The server may know ranks that the game's tables lack.
TEST_F(RankUpTest, ARankWithoutARowIsAnnouncedAllTheSame) {
  Show(5000, 5001);
  EXPECT_TRUE(Shows("ランク5001になりました！"));
}

}  // namespace
}  // namespace ui
