#include "tests/ui/field_dialogs/field_world.h"
#include "ui/field_dialogs/rank_up_dialog.h"
#include "ui/logs/ui_initializer.h"

namespace ui {
namespace {

using testing::ElementsAre;

class RankUpTest : public DialogWorld {
 protected:
  void Show(int from, int to) {
    RankUpDialog::Show(
        from, to, [this](int rank) { calls.push_back("rank " + std::to_string(rank)); }, Note("over"),
        Note("circle"));
  }
  state::Game& game = AddFieldWorld();
};

TEST_F(RankUpTest, TellsAllThatARankBringsOnOnePage) {
  engine::Object::Create("map").Add<UIInitializer>(game.work);
  AcquisitionLogManager::instance()->onValueAdded.Add([this](auto) { calls.push_back("stones"); });
  Show(6, 8);
  Settle();
  EXPECT_TRUE(Shows("あゆみ石 ×10"));
  EXPECT_THAT(calls, ElementsAre("rank 7", "stones"));
  PressBack();
  Settle();
  EXPECT_THAT(calls, ElementsAre("rank 7", "stones", "rank 8", "stones", "circle"));
  PressBack();
  Settle();
  EXPECT_EQ(calls.back(), "over");
}

TEST_F(RankUpTest, EveryPageIsTurnedByTheReturnKeyOrATapOnTheSamePlace) {
  Show(6, 9);
  Settle();
  const auto place = [] { return engine::RectOf(Buttons().at("OK")->object()).corners()[0].y; };
  const float first = place();
  for (int rank = 7; rank <= 9; ++rank) {
    EXPECT_EQ(place(), first) << "rank " << rank;
    PressReturn();
    Settle();
  }
  EXPECT_EQ(calls.back(), "over");
}

TEST_F(RankUpTest, OneThatIsGainedMeanwhileFollowsInTheSameWindow) {
  Show(6, 7);
  Settle();
  RankUpDialog::Add(8);
  RankUpDialog::Add(8);
  while (!Windows().empty()) {
    if (!Buttons().empty()) PressBack();
    Settle();
  }
  EXPECT_THAT(calls, ElementsAre("rank 7", "rank 8", "circle", "over"));
  RankUpDialog::Add(9);
  EXPECT_THAT(Windows(), testing::IsEmpty());
}

TEST_F(RankUpTest, WithoutANewRankItIsOverAtOnce) {
  Show(6, 6);
  EXPECT_THAT(calls, ElementsAre("over"));
  EXPECT_THAT(Windows(), testing::IsEmpty());
}

// A server that is ahead of the tables.
TEST_F(RankUpTest, ARankWithoutARowIsAnnouncedAllTheSame) {
  Show(5000, 5001);
  EXPECT_TRUE(Shows("ランク5001になりました！"));
}

}  // namespace
}  // namespace ui
