#pragma once

#include <vector>

#include "engine/canvas/names.h"
#include "framework/location/gps_manager.h"
#include "screens/destinations/start.h"
#include "screens/kit/screen.h"

namespace screens {

class StreetLens;

// The title of the game: the country, with what the player has painted of it. A new player first has to agree
// to the terms.
class TitleScreen : public ScreenWith<Title> {
 public:
  using ScreenWith::ScreenWith;

  // -- Parts of the template
  engine::Wired<StreetLens> m_Lens{"m_Lens"};  // only shown to an existing player
  engine::Wired<engine::Object> m_StartBase{"m_StartBase"}, m_ConsentBase{"m_ConsentBase"},
      m_GpsInitializing{"m_GpsInitializing"};
  engine::Wired<engine::Button> m_ButtonStart{"m_ButtonStart"}, m_ButtonConfirmation{"m_ButtonConfirmation"};
  engine::Wired<engine::Toggle> m_ToggleTermsOfService{"m_ToggleTermsOfService"},
      m_TogglePrivacyPolicy{"m_TogglePrivacyPolicy"};
  engine::Wired<engine::Text> m_TextVersion{"m_TextVersion"};
  engine::Wired<engine::Button> m_ButtonQADetail{"m_ButtonQADetail"};  // only shown to testers

  void OnClickStart();
  void OnClickConfirmation();
  void OnClickClearDataCache();
  void OnClickTakeoverAccount();
  void OnClickQADetail();

  void Bootstrap(std::any& parameters, bool forward) override;
  void Backup(std::any& parameters) override;
  void Open() override;
  void Close() override;
  void OnClickBack() override;
  void OnUpdate() override;
  void OnDestroy() override;

 protected:
  void SetUp() override;

 private:
  void ShowMap();
  void GoRoundTown();
  void ShowFigure();
  void Arrange();
  void AskForPaint();
  void Restart();  // restarts the game with an empty cache
  void AskForConsent();

  engine::Ref<engine::Object> figure_;  // the character in the lens
  float yaw_ = 0;                       // direction of the camera, which turns slowly, in degrees
  framework::GPSManager::InitializedEvent::Id listener_ = 0;
};

void AddTitleScreen(state::Game& game, const field::Map& map);

}  // namespace screens
