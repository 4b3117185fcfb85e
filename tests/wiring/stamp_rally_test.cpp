#include <glm/geometric.hpp>
#include <glm/vector_relational.hpp>

#include "engine/canvas/slider.h"
#include "engine/render/screen.h"
#include "field/camera/camera_controller.h"
#include "field/camera/place_of_map.h"
#include "field/labels/taken_places.h"
#include "field/loading/zoom_level_observer.h"
#include "framework/clock/time_manager.h"
#include "screens/home/home_screen.h"
#include "screens/progress/progress_row.h"
#include "screens/rallies/stamp_rally_spots_screen.h"
#include "tests/wiring/on_the_map.h"

namespace wiring {
namespace {

using namespace screens;

struct StampRallies : OnTheMap {
  void Open(const app::SequenceManager::Destination& screen) {
    game.flow().RequestChange(screen, true, false);
  }
  // Opens the first rally of the list, and waits until its spots have loaded.
  void OpenFirstRally() {
    Open(StampRally());
    game.RunUntil([&] { return game.IsOpen("StampRally") && Rows<screens::ProgressRow>().size() > 1; });
    Rows<screens::ProgressRow>().front()->m_ButtonRow->Click();
    game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  }
  template <class Row>
  static std::vector<Row*> Rows() {
    return ui::UIRoot::FindRoot("Root Main")->GetAllInChildren<Row>();
  }
  Home OnMap() const {
    std::any left;
    game.flow().object().GetInChildren<HomeScreen>()->Backup(left);
    return std::any_cast<Home>(left);
  }
};

TEST_F(StampRallies, SendTheMapToARallyAndToOneOfItsSpots) {
  for (const bool single : {false, true}) {
    OpenFirstRally();
    ButtonOfScreen("ButtonSort").Click();
    const auto* item = Rows<StampRallySpotItem>().front();
    const std::string name = item->m_TextTitle->text();
    if (single) {
      item->m_MapButton->Click();
    } else {
      ButtonOfScreen("ButtonMapOfAll").Click();
    }
    RunUntilMap();
    const Home home = OnMap();
    EXPECT_EQ(home.fieldMode, FieldMode::StampRally);
    EXPECT_FALSE(home.rallySpots.rally->spots().empty());
    EXPECT_EQ(home.rallySpots.sort, StampRallySpotSort::Distance);
    EXPECT_EQ(home.targetSpot != nullptr ? home.targetSpot->name : "", single ? name : "");
    EXPECT_FALSE(game.flow().Back());
  }
}

TEST_F(StampRallies, TheMapShowsEachSpotBesideTheButtons) {
  for (const glm::ivec2 window : {glm::ivec2(540, 960), {360, 800}, {1280, 720}}) {
    SCOPED_TRACE(window.x);
    engine::Screen::SetSize(window);
    OpenFirstRally();
    ButtonOfScreen("ButtonMapOfAll").Click();
    RunUntilMap();
    game.RunUntil([&] { return game.map->rig->zoom().isViewpointStopped(); });
    for (int frame = 0; frame < 30; ++frame) game.engine.Step(game.kFrame);
    const auto controls =
        game.map->takenPlaces->Before(field::TakenPlaces::Icons, 1, field::TakenPlaces::Controls);
    ASSERT_FALSE(controls.empty());
    for (const auto& spot : OnMap().rallySpots.rally->spots()) {
      const glm::vec3 world =
          tiles::Convert::CalculateWorldPosition(game.map->centre->centerLocation(), spot->location);
      const glm::vec2 at =
          engine::Camera::Main()->WorldToScreen(field::PlaceOfMap(*game.map) * glm::vec4(world, 1));
      EXPECT_EQ(at, glm::clamp(at, glm::vec2(0), glm::vec2(window))) << spot->name;
      for (const field::LabelBox& control : controls)
        EXPECT_TRUE(glm::any(glm::greaterThan(glm::abs(at - control.centre), control.size / 2.f)))
            << spot->name;
    }
  }
}

// The rally of the month is the first one in the list.
TEST_F(StampRallies, AreCountedAnewWhenTheDayEnds) {
  const std::string spot = FindSpot();
  auto& time = *framework::TimeManager::instance();
  const auto visit = [&](std::int64_t when) {
    ChangeOnServer([&](server::Call& call) {
      call.store.Run("REPLACE INTO checkins VALUES(?, ?, 0, 1, 1, ?, 1)", call.playerId, spot, when);
    });
  };
  constexpr std::chrono::hours kDay(24);
  const auto dayAfter = [&] {
    return time.GetUnixTimeMillisecond() + std::chrono::milliseconds(kDay).count();
  };
  const auto endDay = [&] {
    ahead = ahead.load() + kDay;  // since each reply corrects the game's clock
    time.SetUnixTimeMillisecond(dayAfter());
  };
  constexpr std::int64_t kLongAgo = 1;
  const auto rate = [] { return Rows<engine::Slider>().front()->value(); };

  visit(time.GetUnixTimeMillisecond());
  Open(StampRally());
  game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<ProgressRow>().empty(); });
  EXPECT_GT(rate(), 0);
  visit(kLongAgo);
  endDay();
  game.RunUntil([&] { return rate() == 0; });

  Rows<ProgressRow>().front()->m_ButtonRow->Click();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  visit(dayAfter());
  endDay();
  game.RunUntil([&] { return rate() > 0; });
}

TEST_F(StampRallies, WithoutSpotsThereIsNothingToShowOnTheMap) {
  server.Misbehave({.kind = server::Fault::Omit, .path = "/my/stampRallies/spots", .part = "values"});
  Open(StampRallySpots{.rally = std::make_shared<StampRallyWork>(StampRallyWork({}))});
  game.RunUntil([] {
    const auto* list = ui::UIRoot::FindRoot("Root Main")->GetInChildren<ui::ListView>();
    return list != nullptr && list->m_EmptyMessage->object().activeSelf();  // shows that the list is empty
  });
  EXPECT_FALSE(ButtonOfScreen("ButtonMapOfAll").interactable());
}

// From the map of its spots, the player returns to a rally, unless it has ended in the meantime.
TEST_F(StampRallies, OpenTheirSpotsAgainFromTheMap) {
  for (const bool ended : {false, true}) {
    network::records::StampRalliesResponse record;
    record.id = 1;
    if (ended) record.availablePeriodEndTime = "1";
    const auto rally = std::make_shared<StampRallyWork>(record);
    const StampRallySpots spots{.rally = rally, .sort = StampRallySpotSort::Distance};
    Open(StampRally{.passOn = StampRally::PassOn::ToSpots, .spots = spots});
    if (!ended) {
      game.RunUntilScreen("StampRallySpots");
      EXPECT_EQ(game.flow().object().GetInChildren<StampRallySpotsScreen>()->visit.sort, spots.sort);
      ButtonOfScreen("ButtonBack").Click();
    }
    game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<screens::ProgressRow>().empty(); });
    GoBack();
    RunUntilMap();
  }
}

TEST_F(StampRallies, LeaveTheMapWhereThePlayerHasMovedIt) {
  auto& target = game.map->rig->target();
  const auto place = [&] { return game.map->rig->root().position() + target.rootRelativePosition(); };
  const auto settle = [&] { game.RunUntil([frames = 0]() mutable { return ++frames > 120; }); };
  target.GlideTo(place() + glm::vec3(300, 0, 300));
  settle();
  const glm::vec3 before = place();
  for (const bool single : {false, true}) {
    OpenFirstRally();
    (single ? *Rows<StampRallySpotItem>().front()->m_MapButton : ButtonOfScreen("ButtonMapOfAll")).Click();
    RunUntilMap();
    GoBack();
    game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
    ButtonOfScreen("ButtonBack").Click();
    game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<ProgressRow>().empty(); });
    GoBack();
    RunUntilMap();
    settle();
    EXPECT_LT(glm::distance(place(), before), 5) << single;
  }
}

TEST_F(StampRallies, ShowTheStreetAroundASpotAlsoAfterTheMap) {
  OpenFirstRally();
  ButtonOfScreen("ButtonMapOfAll").Click();
  RunUntilMap();
  GoBack();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  Rows<StampRallySpotItem>().front()->m_Button->Click();
  game.RunUntilScreen("SpotDetail");
  EXPECT_EQ(game.map->levels->visualLevel(), field::ZoomLevelObserver::VisualLevel::BlocksObject3d);
}

TEST_F(StampRallies, FlyToASpotAndComeBackFromWhereThereIsNone) {
  using field::CameraController;
  OpenFirstRally();
  const auto promisesPrize = [&] {
    const auto& text = *game.flow().object().GetInChildren<StampRallySpotsScreen>()->m_TextDescription;
    return text.text().find("ごほうび") != std::string::npos;
  };
  EXPECT_TRUE(promisesPrize());
  Rows<StampRallySpotItem>().front()->m_Button->Click();
  game.RunUntilScreen("SpotDetail");
  ChangeOnServer([](server::Call& call) {  // the player finishes the rally there
    const std::int64_t now = call.now * 1000;
    for (int i = 0; i < 99; ++i)
      call.store.Run("INSERT INTO checkins VALUES(?, ?, 0, 1, ?, ?, 1)", call.playerId, std::to_string(i),
                     now, now);
  });
  GoBack();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  EXPECT_FALSE(promisesPrize());
  ButtonOfScreen("ButtonBack").Click();
  game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<screens::ProgressRow>().empty(); });

  // Moves the player to a town whose map can't be loaded.
  server.Misbehave({.path = "/geoblocks/", .times = 1 << 30, .status = 404});
  StandAt(tiles::Convert::WorldPositionToLocation(game.map->centre->centerLocation(), glm::vec2(9000, 0)));
  Rows<screens::ProgressRow>().front()->m_ButtonRow->Click();
  game.RunUntil([&] { return game.IsOpen("StampRallySpots") && !Rows<StampRallySpotItem>().empty(); });
  Rows<StampRallySpotItem>().front()->m_Button->Click();
  EXPECT_TRUE(game.map->rig->target().stagedMode());
  const double begin = game.engine.clock().time;
  const auto& view = *ui::UIRoot::FindRoot("Root Main")->GetInChildren<screens::ScreenView>();
  game.RunUntil([&] { return view.m_CanvasGroup->takesHits(); });
  EXPECT_NEAR(game.engine.clock().time - begin, 15, 1);
  EXPECT_EQ(game.flow().sequenceName(), "StampRallySpots");
  EXPECT_FALSE(game.map->rig->target().stagedMode());

  Rows<StampRallySpotItem>().front()->m_Button->Click();
  ui::BackKey::instance()->PressBackKey();  // goes back before the map is loaded
  game.RunUntil([&] { return game.IsOpen("StampRally") && !Rows<screens::ProgressRow>().empty(); });
  EXPECT_FALSE(game.map->rig->target().stagedMode());
}

}  // namespace
}  // namespace wiring
