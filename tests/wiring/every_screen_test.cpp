#include "app/boot/app_manager.h"
#include "screens/destinations/achievement.h"
#include "screens/destinations/boxes.h"
#include "screens/destinations/inbox.h"
#include "screens/destinations/note_list.h"
#include "screens/destinations/player.h"
#include "screens/destinations/rallies.h"
#include "screens/destinations/shops.h"
#include "screens/destinations/spot_detail.h"
#include "screens/rallies/work/stamp_rally_work.h"
#include "state/game/session/found_boxes.h"
#include "tests/wiring/on_the_map.h"

namespace wiring {
namespace {

using namespace screens;
using ui::BackKey;
using Destination = app::SequenceManager::Destination;

struct EveryScreen : OnTheMap {
  // Returns the screens that lie over the map.
  std::vector<Destination> All() {
    return {SpotDetail{.spot = FindSpot(), .camera = {{5, -300}}},
            StampRally(),
            Achievement(),
            MyMessageBox(),
            PresentBox(),
            WalkStoneShop(),
            ConvenientFunction{.objective = ConvenientFunction::Objective::Note},
            StampRallySpots{.rally = std::make_shared<StampRallyWork>(StampRallyWork({.id = 1}))},
            NoteList(),
            OptionSetting(),
            PlayerStatus(),
            SkinSelection(),
            TreasureBoxOpening(),
            GachaBoxOpening{.place = {{.name = "東京都|足立区|竹ノ塚"}}}};
  }
  void Enter(const Destination& to) {
    if (to.name == TreasureBoxOpening::kName) game.state->work.boxes().Add({{"a block", {1, {}, 3}}});
    game.flow().RequestChange(to, true, false);
    RunUntilCalm(to.name);
    game.RunUntil([&] { return HasButton("ButtonBack"); });
  }
};

TEST_F(EveryScreen, IsLeftByItsButtonAndByTheBackKey) {
  for (const Destination& to : All()) {
    for (const bool byKey : {false, true}) {
      SCOPED_TRACE(to.name + (byKey ? " by key" : " by button"));
      Enter(to);
      if (byKey) {
        BackKey::instance()->PressBackKey();
      } else {
        ButtonOfScreen("ButtonBack").Click();
      }
      RunUntilMap();
      EXPECT_TRUE(TakesTouches());
      EXPECT_EQ(ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<screens::ScreenView>().size(), 1u);
      EXPECT_FALSE(game.flow().Back()) << "nothing lies below the map";
    }
  }
}

// A screen that shows what was in a box is left by the Return key. On all others, the key does nothing, so
// that nothing is bought or collected by mistake.
TEST_F(EveryScreen, IsLeftByTheReturnKeyIfItOnlyShowsAResult) {
  for (const Destination& to : All()) {
    SCOPED_TRACE(to.name);
    Enter(to);
    const bool isResult = to.name == TreasureBoxOpening::kName || to.name == GachaBoxOpening::kName;
    int frame = 0;
    game.RunUntil([&] {
      if (++frame % 10 == 0) game.PressReturn();
      return isResult ? game.flow().sequenceName() == "Home" : frame == 60;
    });
    if (!isResult) {
      EXPECT_EQ(game.flow().sequenceName(), to.name);
      EXPECT_EQ(game.Words(), "");
      GoBack();
    }
    RunUntilMap();
  }
}

// The game may restart on any screen.
TEST_F(EveryScreen, LeavesNothingBehindAfterAReset) {
  for (const Destination& to : All()) {
    SCOPED_TRACE(to.name);
    Enter(to);
    app::AppManager::instance()->HotReset();
    game.RunUntil([&] { return game.flow().sequenceName() == "Loading"; });
    RunUntilMap();
    EXPECT_TRUE(TakesTouches());
    EXPECT_FALSE(game.flow().Back());
  }
}

}  // namespace
}  // namespace wiring
