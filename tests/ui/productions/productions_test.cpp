#include "tests/ui/dialogs/dialog_world.h"
#include "ui/productions/production.h"
#include "ui/productions/templates.h"

namespace ui {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class ProductionsTest : public DialogWorld {
 protected:
  ProductionsTest() {
    engine::Catalogue::Current().SetAssets("assets");
    hooks.loadPicture = [](auto, const auto&, auto) {};  // as without a connection
    AddProductionTemplates();
  }

  const std::vector<std::function<void()>> all = {
      [this] { BlockBonusProduction::Show("日本|みどり町|駅前", 0, Note("over")); },
      [this] { RankupProduction::Show(5, 6, Note("over")); },
      [this] { PlaceLvupProduction::Show(1, Note("over")); },
      [this] { StampRallyCompleteProduction::Show("川のラリー", Note("over")); }};
};

TEST_F(ProductionsTest, EndByThemselvesAfterAFewSeconds) {
  for (const auto& show : all) {
    calls.clear();
    show();
    Frames(2 * 30);
    EXPECT_THAT(calls, IsEmpty());
    Frames(2 * 30);
    EXPECT_THAT(calls, ElementsAre("over"));
    EXPECT_THAT(Windows(), IsEmpty());
    EXPECT_FALSE(PressBack());
  }
}

TEST_F(ProductionsTest, CanBeSkippedOnceThePlayerHasSeenThem) {
  for (const auto& show : all) {
    calls.clear();
    show();
    Frames(15);
    PressBack();
    EXPECT_THAT(calls, IsEmpty()) << "half a second is too early";
    Frames(20);
    const glm::vec2 at(20, 20);
    ui.events.Feed({.id = 1, .position = at, .pressed = true});
    ui.events.Feed({.id = 1, .position = at, .pressed = false});
    Frames(1);
    EXPECT_THAT(calls, ElementsAre("over"));
    PressBack();
    Settle();
    EXPECT_THAT(calls, ElementsAre("over"));
    EXPECT_THAT(Windows(), IsEmpty());
  }
  EXPECT_THAT(sounds, ElementsAre("ME_RANK_UP", "SE_OPEN_AREA_COMPLETED", "ME_RANK_UP", "ME_LEVEL_UP",
                                  "ME_LEVEL_UP"));
}

TEST_F(ProductionsTest, NameWhatIsCelebrated) {
  all[0]();
  EXPECT_TRUE(Shows("駅前"));
  all[1]();
  EXPECT_TRUE(Shows("5 → 6"));
}

TEST_F(ProductionsTest, WithoutTheirFileTheyEndAtOnce) {
  engine::Catalogue::Current().SetAssets("nowhere");
  const ExpectError expected("timelines: nowhere/timelines.tsv: can't be opened");
  all[0]();
  Settle();
  EXPECT_THAT(calls, ElementsAre("over"));
  EXPECT_THAT(Windows(), IsEmpty());
}

}  // namespace
}  // namespace ui
