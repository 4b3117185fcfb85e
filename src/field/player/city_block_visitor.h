#pragma once

#include "engine/scene/object.h"
#include "framework/location/gps_manager.h"
#include "framework/location/plausible_way.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// Connects the player's position with the map. Every plausible fix sends the player's character to a new
// place, keys steer it directly, and the blocks that its circle passes on the way are visited.
class CityBlockVisitor : public engine::Component {
 public:
  CityBlockVisitor(const Map& map, const state::GameWork& game) : map_(map), game_(game) {}

  // Takes an accepted fix, which is `deltaSecond` whole seconds newer than the last one, or 0 after a jump.
  // It may be some metres off.
  void OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond, double jitter = 0);
  // Sets whether the character follows the player and visits blocks. Screens that place it themselves stop
  // this.
  void SetListening(bool listening) { isListening_ = listening; }

  // Raised when a fix sends the character from one place to another. For development.
  struct Step {
    engine::GeoPoint centre, location;
    glm::vec3 from, to;
    int seconds;
  };
  engine::Event<const Step&> onStep;

  void OnDestroy() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  void GoOn();
  void FollowKeys();

  const Map& map_;
  const state::GameWork& game_;
  std::optional<framework::PlausibleWay> way_;           // decides which fixes the character follows
  engine::GeoPoint target_;                              // where the character was sent last
  std::optional<framework::PlausibleWay::Step> missed_;  // the last one that the character didn't follow
  bool isListening_ = true;
  framework::GPSManager::LocationEvent::Id listener_ = 0;
};

}  // namespace field
