#pragma once

#include "framework/location/gps_manager.h"
#include "screens/home/home_screen.h"

namespace framework {
class UKF;
}

namespace screens {

// From where the map is seen: with the player, from where somebody has moved it, or from a place to which the
// screen leads.
class HomeCamera : public HomePart {
 public:
  using HomePart::HomePart;

  static constexpr int kBlocksZoomLevel = 6;  // from which they can be told apart

  void SetUp();
  void TakeToPlayer();
  // Jumps to a place, and stays there as long as the screen moves it.
  void Stage(const engine::GeoPoint& location, std::optional<int> zoomLevelIndex);
  void EndStaging();
  engine::Steps Settle();  // ends it when the map has come
  // Away from the player until some of the blocks are in sight that can be painted.
  engine::Steps ShowPaintable();

  // While the map is for something else. Once it is for walking again, whichever way and screens have led
  // there, the walk is seen as before.
  void KeepViewOfWalk();

  // -- Turning
  void TurnWithPlayer(bool turns);  // so that the way ahead is up
  void OnClickReset();
  void OnClickCompass();
  void OnClickGyro();

  void Update();
  void OnDestroy() override;

 private:
  void FollowKeys();
  MapView view() const;
  void GoBackTo(const MapView& before);
  MapAids& aids() const { return screen_->m_Home->aids(); }

  framework::GPSManager::RotationEvent::Id compassListener_{}, attitudeListener_{};
  std::optional<float> tilt_;                // of the phone, in degrees; none before it has told
  std::shared_ptr<framework::UKF> compass_;  // calms it
  float heading_ = 0;                        // as the compass says, in degrees
  bool isLed_ = false;                       // the player walks by the keys
};

}  // namespace screens
