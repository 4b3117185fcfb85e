#pragma once

#include <vector>

#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace state {
class GameWork;
}
namespace network::records::Spots {
struct DynamicSpot;
struct Speed;
}  // namespace network::records::Spots

namespace field {

struct Map;

// Once a minute, sends the player's positions to the server, and then requests their results: walking points,
// and things that appear on the way. After every few returns to the app, reminds the player not to look at
// the phone while walking. Disabled until the player has a session.
class SpeedChecker : public engine::Component {
 public:
  SpeedChecker(const Map& map, state::GameWork& game) : map_(map), game_(game) {
    Component::SetEnabled(false);
  }

  using DynamicSpots = std::vector<network::records::Spots::DynamicSpot>;
  engine::Event<const DynamicSpots&> onDynamicSpots;  // raised with all spots that are on the way now

  void SetEnabled(bool value);  // works only during a session with the server

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;
  void OnPause(bool paused) override;

 private:
  void UpdateTime(float deltaTime);
  void Report();
  void OnPostSpeed(const network::records::Spots::Speed& speed);

  const Map& map_;
  state::GameWork& game_;
  float elapsedTime_ = 0;
  double saveTime_ = 0;  // when the checker was last switched off
  int counter_ = 0;      // returns to the app since the last reminder
  bool displaySpeedAlertWindow_ = false;
};

}  // namespace field
