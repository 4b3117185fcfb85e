#pragma once

#include "engine/geo/geo_point.h"
#include "field/entities/character_object_manager.h"
#include "framework/location/gps_manager.h"
#include "network/records/blocks.h"
#include "screens/home/view/home_view.h"
#include "screens/kit/screen.h"
#include "screens/rallies/work/stamp_rally_work.h"

namespace framework {
class UKF;
}

namespace screens {

// The map on which the game is played. It owns what the map is for at the moment, and the camera; what
// a tap, a button or a piece of news leads to, the other parts of its object know:
//   MapTaps   taps, and painting from afar       HomeNotes   the note menu
//   Circles   everything around the player       Announcer   what has happened, one thing after the other
class HomeScreen : public ScreenWith<Home> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<HomeView> m_Home{"m_Home"};

  // -- What the map is for
  FieldMode fieldMode() const { return m_Visit.fieldMode; }
  void SetFieldMode(FieldMode fieldMode);
  void ReturnToNormalMode();  // from a rally to its screen

  // -- Flows. While anybody keeps one of these, the map stands still and nothing else is shown or tapped.
  // Whoever begins something hands it on with the callbacks, and it ends with the last of them.
  using Busy = std::shared_ptr<void>;
  Busy Hold() override;
  bool isBusy() const { return !m_Busy.expired(); }

  // For walk stones. `failureId` is the text that tells why not; its title has the same id with "_TITLE".
  void Buy(const std::string& productId, int count, const std::string& failureId, std::function<void()> then);

  // -- The camera
  void TakeCameraToPlayer();
  // Jumps to a place, and stays there as long as the screen moves it.
  void StageCamera(const engine::GeoPoint& location, std::optional<int> zoomLevelIndex);
  void EndStaging();

  void ShowShop();  // where walk stones come from
  void ExplainRank();

  void ConnectFinish(bool) override {}  // what is known of the player will do
  void Bootstrap(std::any& parameters, bool forward) override;
  void Backup(std::any& parameters) override;
  bool IsFinalized() override { return Screen::IsFinalized() && !m_Home->IsMoving(); }
  void Open() override;
  void Close() override;
  void OnClickBack() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  bool IsReady() override;
  void SetUp() override;
  void ShowState() override;

 private:
  HomeView::Events MakeEvents();
  void ApplyFieldMode();
  void ShowGainsInStatus();
  void ShowOpening();
  void ShowStampRally();
  void KeepView();
  void GoBackToView();  // of the walk, as near as before
  engine::Steps Settle();
  engine::Steps ShowPaintable();
  void UpdateCamera();
  void TurnWithPlayer(bool turns);  // the map, so that the way ahead is up
  void UpdatePlayer();
  bool OnGain();  // what the player earns has reached the figure
  void OnRootMenuChanged(bool isOpen);

  std::weak_ptr<void> m_Busy;
  framework::GPSManager::RotationEvent::Id m_CompassListener{}, m_AttitudeListener{};
  std::optional<float> m_Tilt;                // of the phone, in degrees; none before it has told
  std::shared_ptr<framework::UKF> m_Compass;  // calms it
  float m_Heading = 0;                        // as the compass says, in degrees
  int m_LastSecond = -1;                      // when the walking points were last shown
};

// Base of those parts.
class HomePart : public engine::Component {
 public:
  explicit HomePart(HomeScreen& screen) : m_Screen(screen), m_Game(screen.m_Game), m_Map(screen.m_Map) {}

 protected:
  using Busy = HomeScreen::Busy;

  const engine::Ref<HomeScreen> m_Screen;
  state::Game& m_Game;
  const field::Map& m_Map;
};

// Puts the screen into the game.
void AddHomeScreen(state::Game& game, const field::Map& map);

}  // namespace screens
