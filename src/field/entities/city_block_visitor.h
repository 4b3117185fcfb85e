#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/geo/geo_point.h"
#include "framework/objects/singleton.h"

namespace field {

class CharacterObjectController;

// Joins the player's real position to the map: every fix sends the player's character there, and the blocks
// that its circle passes on the way are visited.
class CityBlockVisitor : public framework::SingletonBehaviour<CityBlockVisitor> {
 public:
  // What layers above know of the player. Filled at start-up, for the whole run of the app.
  struct Player {
    std::string uniqId;
    float circleRadius;
    bool visitEnabled;  // by the player's rank
  };
  struct Sources {
    std::function<std::optional<Player>()> player;
    std::function<bool()> isPermissionGranted;  // to know where the player is
  };
  static inline Sources sources;

  // An accepted fix, so many whole seconds after the last one; 0 after a jump.
  void OnUpdateLocationInformation(const engine::GeoPoint& location, int deltaSecond);
  // Screens that place the character themselves switch this off. It visits nothing meanwhile.
  void SetListening(bool listening) { m_IsListening = listening; }

  void OnUpdate() override;

 private:
  bool m_IsListening = true;
};

}  // namespace field
