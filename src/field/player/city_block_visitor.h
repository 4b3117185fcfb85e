#pragma once

#include "engine/scene/object.h"
#include "framework/location/gps_manager.h"
#include "framework/location/plausible_way.h"

namespace state {
class GameWork;
}

namespace field {

struct Map;

// Joins the player's position to the map: every plausible fix sends the player's character there, the keys
// lead it, and the blocks that its circle passes on the way are visited.
class CityBlockVisitor : public engine::Component {
 public:
  CityBlockVisitor(const Map& map, const state::GameWork& game) : map_(map), game_(game) {}

  // An accepted fix, so many whole seconds after the last one; 0 after a jump.
  void OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond);
  // Screens that place the character themselves switch this off. It visits nothing meanwhile.
  void SetListening(bool listening) { isListening_ = listening; }

  // For whoever looks into it: a fix sends the character from one place to another.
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
  std::optional<framework::PlausibleWay> way_;  // from where the character has stood before
  double runsUntil_ = 0;                        // where it has fallen behind
  bool isListening_ = true;
  framework::GPSManager::LocationEvent::Id listener_ = 0;
};

}  // namespace field
