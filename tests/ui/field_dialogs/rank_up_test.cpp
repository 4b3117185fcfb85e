#include "state/game/reading/hooks.h"
#include "tests/ui/field_dialogs/field_world.h"
#include "ui/field_dialogs/rank_up_dialog.h"

namespace ui {
namespace {

using testing::ElementsAre;

class RankUpTest : public DialogWorld {
 protected:
  RankUpTest() : ownHooks(state::hooks) {
    AddFieldWorld();
    state::hooks.notices.walkStones = [this](int count) {
      calls.push_back("stones " + std::to_string(count));
    };
  }
  ~RankUpTest() override { state::hooks = ownHooks; }

  void Show(int from, int to) {
    RankUpDialog::Show(
        from, to, [this](int rank) { calls.push_back("rank " + std::to_string(rank)); }, Note("over"),
        Note("circle"));
  }
  const state::Hooks ownHooks;
};

TEST_F(RankUpTest, TurnsPageByPageThroughEveryRank) {
  Show(6, 8);
  Settle();
  for (int page = 0; page < 20 && !Windows().empty(); ++page) {
    if (!Buttons().empty()) PressBack();
    Settle();
  }
  EXPECT_THAT(calls, ElementsAre("rank 7", "stones 10", "rank 8", "stones 10", "circle", "over"));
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
