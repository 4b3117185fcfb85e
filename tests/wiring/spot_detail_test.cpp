#include "screens/destinations/spot_detail.h"
#include "field/camera/camera_controller.h"
#include "field/camera/cross_fade_camera.h"
#include "field/entities/things/note_object_manager.h"
#include "field/entities/things/place_object_manager.h"
#include "field/loading/map_manager.h"
#include "field/loading/zoom_level_observer.h"
#include "screens/spots/spot_detail_screen.h"
#include "state/game/session/announce_manager.h"
#include "tests/wiring/on_the_map.h"
#include "ui/dialogs/client_text.h"
#include "ui/field_dialogs/field_messages.h"

namespace wiring {
namespace {

using field::SpotWork;
using field::ZoomLevelObserver;
using ui::BackKey;

struct SpotDetail : OnTheMap {
  const SpotWork& Work(const std::string& id) const { return *game.map->spots->GetSpotWork(id); }
  void Open(const std::string& id) {
    game.flow().RequestChange(screens::SpotDetail{.spot = id}, true, false);
    game.RunUntilScreen("SpotDetail");
  }
  void PressCheckin(const std::string& id) {
    StandAt(id);
    game.RunUntil([&] { return Work(id).IsCheckinActive() && ButtonOfScreen("ButtonCheckin").isUsable(); });
    ButtonOfScreen("ButtonCheckin").Click();
  }
  // Waits until the text appears.
  void RunUntilWords(const char* textId) {
    std::string text = ui::ClientText(textId);
    std::erase(text, '\n');
    game.RunUntil([&] {
      if (game.Words().find(text) != std::string::npos) return true;
      if (!game.IsOpen("SpotDetail")) game.Press();  // closes messages and boxes on the map
      return false;
    });
  }
};

// Otherwise, the seas of the distant map would lie on the street.
TEST_F(SpotDetail, ShowsTheStreetWhereverTheMapWas) {
  const auto width = [this] { return game.map->tiles->RectOf({0, 0, 15}).width; };
  const float street = width();
  const std::string id = FindSpot();
  game.map->rig->zoom().SetZoomLevelIndex(field::kFarthestZoom);
  game.RunUntil([&] { return game.map->rig->zoom().isViewpointStopped(); });
  EXPECT_LT(width(), street / 1000);
  Open(id);
  EXPECT_EQ(width(), street);
}

TEST_F(SpotDetail, TellsWhyACheckinWasRefusedAndStaysOpen) {
  const std::string id = FindSpot([](const SpotWork& spot) { return spot.checkinCode.empty(); });
  Open(id);
  const struct {
    int code;
    const char* text;
  } refusals[] = {
      {1026, "ERROR_INVALID_SPOT"}, {1027, "ERROR_SPOT_CHECKIN_DATE"}, {1303, "ERROR_SPOT_NOTFOUND"}};
  for (const auto& [code, text] : refusals) {
    SCOPED_TRACE(code);
    server.Misbehave({.path = "/my/spots/checkin", .status = 400, .code = code});
    PressCheckin(id);
    EXPECT_TRUE(BackKey::instance()->isLocked()) << "while the server is asked";
    RunUntilWords(text);
    game.RunUntil([&] { return game.Press(), game.InWindows<engine::Button>().empty(); });
  }
  EXPECT_EQ(Work(id).checkinCount, 0);
  EXPECT_EQ(game.flow().sequenceName(), "SpotDetail");
}

// Check-ins at any two spots complete the first rally. Every third completed rally brings a costume.
TEST_F(SpotDetail, CheckinsCompleteARallyWhoseCostumeIsPutOnAtOnce) {
  ChangeOnServer([](server::Call& call) { call.player().counters[server::Counter::StampRallyCount] = 2; });
  std::string first;
  for (int count = 1; count <= 2; ++count) {
    RunUntilMap();  // the street around the first spot may be unloaded now
    const std::string id =
        FindSpot([&](const SpotWork& spot) { return spot.checkinCode.empty() && spot.uniqId != first; });
    first = id;
    Open(id);
    PressCheckin(id);
    game.RunUntil([&] {
      if (game.CanPress()) game.Press();  // closes the messages after the check-in
      return game.IsOpen("Home");
    });
    EXPECT_EQ(Work(id).checkinCount, 1);
    EXPECT_EQ(Work(id).spotCheckinState, field::SpotCheckinState::DisableByTime);
  }
  RunUntilWords("PRODUCTION_STAMP_RALLY");
  std::vector<ui::NewCostumeDialog*> windows;
  game.RunUntil([&] { return !(windows = game.InWindows<ui::NewCostumeDialog>()).empty(); });
  constexpr int kCat = 12100050;
  EXPECT_NE(game.state->work.playerWork()->skinWork->skinId, kCat);
  windows.front()->OnClickYes();
  game.RunUntil([&] { return game.state->work.playerWork()->skinWork->skinId == kCat; });
}

// A nearby building, such as a school, could hide the spot from the camera.
TEST_F(SpotDetail, HidesWhatStandsAround) {
  const auto placeBeside = [this](const SpotWork& spot) {
    const glm::vec3 at = game.map->spotObjects->Get(spot.uniqId)->position();
    const field::ThingObjectController* beside = nullptr;
    game.map->placeObjects->live().ForEach([&](const std::string&, const auto& place) {
      if (glm::distance(at, place.position()) < 40) beside = &place;
    });
    return beside;
  };
  const std::string id = FindSpot(placeBeside);
  const auto& place = *placeBeside(Work(id));
  EXPECT_TRUE(place.isActiveAndEnabled());
  game.map->crossFade->Hold();  // shows a still picture, as when the camera comes from afar
  Open(id);
  EXPECT_FALSE(game.map->crossFade->object().Get<engine::Camera>()->enabled()) << "the old map hides it";
  RunUntilCalm("SpotDetail");
  EXPECT_FALSE(place.isActiveAndEnabled());
  EXPECT_TRUE(game.map->spotObjects->Get(id)->isActiveAndEnabled());
  BackKey::instance()->PressBackKey();
  RunUntilMap();
  EXPECT_TRUE(place.isActiveAndEnabled());
}

TEST_F(SpotDetail, ASpotThatHasGoneLeavesTheMapAsItWas) {
  const auto isFlat = [this] {
    return game.map->levels->visualLevel() == ZoomLevelObserver::VisualLevel::BlocksObject2d;
  };
  game.map->rig->zoom().SetZoomLevelIndex(6);
  game.RunUntil(isFlat);
  for (const char* id : {"spot-nowhere", ""}) {
    game.flow().RequestChange(screens::SpotDetail{.spot = id}, true, false);
    game.RunUntil([&] { return game.flow().sequenceName() == "SpotDetail"; });
    RunUntilMap();
    EXPECT_TRUE(isFlat());
    EXPECT_FALSE(game.flow().Back());
  }
}

TEST_F(SpotDetail, ACheckinWhoseAnswerIsLostCountsOnce) {
  const std::string id = FindSpot([](const SpotWork& spot) { return spot.checkinCode.empty(); });
  Open(id);
  server.Misbehave({.kind = server::Fault::LoseAnswer, .path = "/my/spots/checkin"});
  PressCheckin(id);
  RunUntilMap();
  EXPECT_EQ(Work(id).checkinCount, 1);
}

// The player must be able to go on if a picture can't be loaded.
TEST_F(SpotDetail, GoesOnWithoutPictures) {
  server.Misbehave({.path = "/resource/", .times = 1 << 30, .status = 404});
  const std::string id =
      FindSpot([](const SpotWork& spot) { return !spot.checkinActions.empty() && spot.checkinCode.empty(); });
  Open(id);
  PressCheckin(id);
  RunUntilWords("SPOT_CHECKIN_CODE_SUCCESS_TITLE");
  RunUntilMap();
  EXPECT_EQ(Work(id).checkinCount, 1);
}

}  // namespace
}  // namespace wiring
