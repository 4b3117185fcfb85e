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
  CityBlockVisitor(const Map& map, const state::GameWork& game) : m_Map(map), m_Game(game) {}

  // An accepted fix, so many whole seconds after the last one; 0 after a jump.
  void OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond);
  // Screens that place the character themselves switch this off. It visits nothing meanwhile.
  void SetListening(bool listening) { m_IsListening = listening; }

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

  const Map& m_Map;
  const state::GameWork& m_Game;
  std::optional<framework::PlausibleWay> m_Way;  // from where the character has stood before
  double m_RunsUntil = 0;                        // where it has fallen behind
  bool m_IsListening = true;
  framework::GPSManager::LocationEvent::Id m_Listener = 0;
};

}  // namespace field
