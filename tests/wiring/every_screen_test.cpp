#include "app/boot/app_manager.h"
#include "masterdata/tables/shops.h"
#include "network/records/blocks.h"
#include "screens/kit/parameters.h"
#include "screens/kit/screen.h"
#include "screens/rallies/work/stamp_rally_work.h"
#include "screens/shops/shop_screen.h"
#include "state/game/session/found_boxes.h"
#include "tests/wiring/on_the_map.h"

namespace wiring {
namespace {

using framework::Parameters;
using ui::BackKey;
using Results = std::map<std::string, std::any>;

// A screen that Home opens, with what it gives it, and the keys that Home gets when the player goes back.
struct Destination {
  const char* screen;
  std::function<Results(OnTheMap&)> parameters = [](OnTheMap&) { return Results(); };
  std::vector<std::string> handsBack = {};
};

const Destination kDestinations[] = {
    {.screen = "SpotDetail",
     .parameters =
         [](OnTheMap& map) {
           return Results{{"TargetSpot", map.FindSpot()},
                          {"RestoreCamera", true},
                          {"RestoreZoomLevel", 5},
                          {"RestoreIdealAmountZ", -300.f}};
         }},
    {.screen = "StampRally"},
    {.screen = "Achievement"},
    {.screen = "MyMessageBox"},
    {.screen = "PresentBox"},
    {.screen = "WalkStoneShop"},
    {.screen = "ConvenientFunction",
     .parameters = [](OnTheMap&) { return Results{{"objective", screens::Objective::Note}}; }},
    {.screen = "StampRallySpots",
     .parameters =
         [](OnTheMap&) {
           network::records::StampRalliesResponse rally;
           rally.id = 1;
           return Results{{"StampRallyWork", std::make_shared<screens::StampRallyWork>(rally)},
                          {"BackupFreeCamera", true}};
         },
     .handsBack = {"BackupFreeCamera"}},
    {.screen = "NoteList", .handsBack = {"BackupFieldMode"}},
    {.screen = "OptionSetting"},
    {.screen = "PlayerStatus"},
    {.screen = "SkinSelection"},
    {.screen = "TreasureBoxOpening",
     .parameters =
         [](OnTheMap& test) {
           test.game.state->work.boxes().Add({{"a block", {1, {}, 3}}});
           return Results{};
         }},
    {.screen = "GachaBoxOpening",
     .parameters =
         [](OnTheMap&) {
           network::records::Block::Random place;
           place.name = "東京都|足立区|竹ノ塚";
           return Results{{"Result", place}};
         }},
};

struct EveryScreen : OnTheMap {
  void Enter(const Destination& to) {
    game.flow().RequestChange(to.screen, std::make_shared<Results>(to.parameters(*this)), true, false);
    RunUntilCalm(to.screen);
    game.RunUntil([&] { return HasButton("ButtonBack"); });
  }
};

TEST_F(EveryScreen, IsLeftByItsButtonAndByTheBackKey) {
  for (const Destination& to : kDestinations) {
    for (const bool byKey : {false, true}) {
      SCOPED_TRACE(std::string(to.screen) + (byKey ? " by key" : " by button"));
      Enter(to);
      const auto below = std::make_shared<Results>();
      game.flow().SetBackParameters(below);
      byKey ? (void)BackKey::instance()->CallBackKey() : ButtonOfScreen("ButtonBack").Click();
      RunUntilMap();
      EXPECT_TRUE(TakesTouches());
      EXPECT_EQ(ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<screens::ScreenView>().size(), 1u);
      EXPECT_FALSE(game.flow().Back()) << "nothing lies below the map";
      for (const std::string& key : to.handsBack) EXPECT_TRUE(below->contains(key)) << key;
    }
  }
}

// The game may start anew at any time.
TEST_F(EveryScreen, LeavesNothingBehindAfterAReset) {
  for (const Destination& to : kDestinations) {
    SCOPED_TRACE(to.screen);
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
