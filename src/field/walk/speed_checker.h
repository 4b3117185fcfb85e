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

// Tells the server once a minute where the player was, and asks what that has brought: walking points, and
// what turns up on the way. Reminds every few returns to the app that walking and a phone don't go together.
// Off until the map is played.
class SpeedChecker : public engine::Component {
 public:
  SpeedChecker(const Map& map, state::GameWork& game) : map_(map), game_(game) {
    Component::SetEnabled(false);
  }

  engine::Event<> onSuccess;  // walking points came in
  using DynamicSpots = std::vector<network::records::Spots::DynamicSpot>;
  engine::Event<const DynamicSpots&> onDynamicSpots;  // what is on the way now, and nothing else

  void SetEnabled(bool value);  // on only while the game runs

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
  double saveTime_ = 0;  // when it was last switched off
  int counter_ = 0;      // returns to the app since the last reminder
  bool displaySpeedAlertWindow_ = false;
};

}  // namespace field
