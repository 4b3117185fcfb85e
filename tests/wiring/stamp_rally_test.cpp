#include "field/camera/camera_controller.h"
#include "screens/home/parameters/home_parameters.h"
#include "screens/kit/parameters.h"
#include "screens/progress/progress_row.h"
#include "screens/rallies/stamp_rally_spots_screen.h"
#include "tests/wiring/on_the_map.h"

namespace App {
namespace {

using namespace Sequence::StampRally;
using Results = std::map<std::string, std::any>;

struct StampRallies : OnTheMap {
  void Open(const char* screen, Results parameters = {}) {
    game.flow().RequestChange(screen, std::make_shared<Results>(std::move(parameters)), true, false);
  }
  // From the list into the first rally, whose spots have come.
  void OpenFirstRally() {
    Open("StampRally");
    game.RunUntil([&] { return game.IsOpen("StampRally") && Rows<Sequence::ProgressRow>().size() > 1; });
    game.flow().SetBackParameters(below);
    Rows<Sequence::ProgressRow>().front()->m_ButtonRow->Click();
    game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  }
  template <class Row>
  static std::vector<Row*> Rows() {
    return UI::UIRoot::FindRoot("Root Main")->GetAllInChildren<Row>();
  }
  Fwk::Core::Parameters below = std::make_shared<Results>();  // what Home gets
};

TEST_F(StampRallies, SendTheMapToARallyAndToOneOfItsSpots) {
  for (const bool single : {false, true}) {
    below->clear();
    OpenFirstRally();
    const auto* item = Rows<StampRallySpotItem>().front();
    const std::string name = item->m_TextTitle->text();
    single ? item->m_MapButton->Click() : ButtonOfScreen("ButtonMapOfAll").Click();
    RunUntilMap();
    using namespace Sequence::Home;
    const auto* mode = Sequence::Find<FieldMode>(below, kFieldMode);
    const auto* rally = Sequence::Find<StampRallyRef>(below, kStampRally);
    const auto* spot = Sequence::Find<SpotRef>(below, kTargetSpot);
    ASSERT_TRUE(mode && rally && spot);
    EXPECT_EQ(*mode, FieldMode::StampRally);
    EXPECT_FALSE((*rally)->spots().empty());
    EXPECT_NE((*rally)->zoomLevel, 0);
    EXPECT_EQ(*spot != nullptr ? (*spot)->name : "", single ? name : "");
    EXPECT_FALSE(game.flow().Back());
  }
}

// The map's way back into a rally, unless that has ended in between.
TEST_F(StampRallies, OpenTheirSpotsAgainFromTheMap) {
  for (const bool ended : {false, true}) {
    Network::Entity::StampRalliesResponse record;
    record.id = 1;
    if (ended) record.availablePeriodEndTime = "1";
    const auto rally = std::make_shared<StampRallyWork>(record);
    Open("StampRally", {{"GotoStampRallySpots", true}, {"BackupStampRallyWork", rally}});
    if (!ended) {
      game.RunUntilScreen("StampRallySpots");
      ButtonOfScreen("ButtonBack").Click();
    }
    game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<Sequence::ProgressRow>().empty(); });
    game.RunUntil([] { return !Fwk::Scene::BackKey::instance()->isLocked(); });
    Fwk::Scene::BackKey::instance()->CallBackKey();
    RunUntilMap();
  }
}

TEST_F(StampRallies, FlyToASpotAndComeBackFromWhereThereIsNone) {
  using Field::Maps::CameraController;
  OpenFirstRally();
  Rows<StampRallySpotItem>().front()->m_Button->Click();
  game.RunUntilScreen("SpotDetail");
  game.RunUntil([] { return !Fwk::Scene::BackKey::instance()->isLocked(); });
  Fwk::Scene::BackKey::instance()->CallBackKey();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  ButtonOfScreen("ButtonBack").Click();
  game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<Sequence::ProgressRow>().empty(); });

  // The spots of a town whose map doesn't come.
  server.Misbehave({.path = "/geoblocks/", .times = 1 << 30, .status = 404});
  const auto& player = Work::GameWork::instance()->playerWork()->uniqId;
  auto* character = Field::Maps::CharacterObjectManager::instance()->Get(player);
  character->SetPositionAndRotation({9000, 0, 0}, character->idealRotation());
  Rows<Sequence::ProgressRow>().front()->m_ButtonRow->Click();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  Rows<StampRallySpotItem>().front()->m_Button->Click();
  EXPECT_TRUE(CameraController::instance()->stagedMode());
  const double begin = game.engine.clock().time;
  const auto& view = *UI::UIRoot::FindRoot("Root Main")->GetInChildren<Sequence::ScreenView>();
  game.RunUntil([&] { return view.m_CanvasGroup->takesHits(); });
  EXPECT_NEAR(game.engine.clock().time - begin, 15, 1);
  EXPECT_EQ(game.flow().sequenceName(), "StampRallySpots");
  EXPECT_FALSE(CameraController::instance()->stagedMode());

  Rows<StampRallySpotItem>().front()->m_Button->Click();
  Fwk::Scene::BackKey::instance()->CallBackKey();  // nobody has to wait for that
  game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<Sequence::ProgressRow>().empty(); });
  EXPECT_FALSE(CameraController::instance()->stagedMode());
}

}  // namespace
}  // namespace App
