#pragma once

#include "framework/location/gps_manager.h"
#include "screens/home/home_screen.h"

namespace framework {
class UKF;
}

namespace screens {

// Controls the view of the map: it follows the player, stays where it was dragged to, or shows a place that
// the screen chooses.
class HomeCamera : public HomePart {
 public:
  using HomePart::HomePart;

  static constexpr int kBlocksZoomLevel = 6;  // the farthest level at which blocks can be told apart

  void SetUp();
  void TakeToPlayer();
  // Does the same for a player who walks on and may be far away, from a new distance if there is one.
  void ReturnToPlayer(std::optional<float> distance = {});
  static constexpr double kPatience = 5;  // seconds
  // Moves the map to a place that may be far away. The last picture stays until the map has arrived.
  engine::Steps Travel(std::function<void()> move, double longest = kPatience);
  bool IsInView(const glm::vec3& position) const;
  // Waits until the map has stopped and shows everything there, or for some seconds.
  engine::Steps Arrive(double longest = kPatience);
  bool isTravelling() const { return !lastPicture_.expired(); }
  // Moves the map to a place, and keeps it in staged mode until EndStaging.
  void Stage(const engine::GeoPoint& location, std::optional<int> zoomLevelIndex);
  void EndStaging();
  engine::Steps Settle();  // ends staging after the map has arrived
  // Zooms out until some blocks that can be painted are in view.
  engine::Steps ShowPaintable();

  // Saves the view when the map leaves the normal mode, and restores it when that mode returns, even if other
  // screens were open in the meantime.
  void KeepViewOfWalk();

  // -- Turning
  void TurnWithPlayer(bool turns);  // turns the map so that the player's direction is at the top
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
  std::optional<float> tilt_;                // tilt of the phone in degrees; empty before it is known
  std::shared_ptr<framework::UKF> compass_;  // smooths the compass
  std::weak_ptr<void> lastPicture_;          // held while the map travels
  float heading_ = 0;                        // direction of the compass in degrees
  bool isLed_ = false;                       // the player walks by keys or clicks
};

}  // namespace screens
