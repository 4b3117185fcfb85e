#pragma once

#include <memory>
#include <string>

#include "engine/geo/geo_point.h"
#include "engine/scene/event.h"
#include "masterdata/tables/spots.h"

namespace App::Field::Maps {

enum class SpotState {
  Before,    // its period has not begun
  Active,    // open now
  Deactive,  // within its period, but closed at this time of the day
  After,     // its period is over
};
enum class SpotCheckinState { Enable, DisableByTime, Disable };

// A place to check in at, as the client knows it. The registry owns it and keeps its states current; objects
// on the field read them and listen for their changes.
struct SpotWork {
  std::string uniqId, displayName;
  engine::GeoPoint location;
  std::shared_ptr<const Data::SpotFixtures> spotFixture;  // none: shown as a signpost

  float circleRadius = 0;  // world units
  bool visibleCircle = false;
  int logoId = 0;  // 0: none

  SpotState spotState = SpotState::Before;
  SpotCheckinState spotCheckinState = SpotCheckinState::Enable;
  bool isInsideDistance = false;  // the player's character stands within reach
  bool IsActive = false;          // attached to the field
  bool isVisible = false;         // may be shown there

  // After every change of the states, the reach or the logo.
  engine::Event<const SpotWork&, SpotState> onUpdateState;

  bool isAvailable() const { return spotState == SpotState::Active; }
  bool IsObjectVisible() const { return isVisible && IsActive && isAvailable(); }
  bool IsCheckinActiveNoDistanceCheck() const {
    return isAvailable() && spotCheckinState == SpotCheckinState::Enable;
  }
  bool IsCheckinActive() const { return IsCheckinActiveNoDistanceCheck() && isInsideDistance; }
  float DispCircleRadius() const { return visibleCircle ? circleRadius : 0; }
};

}  // namespace App::Field::Maps
