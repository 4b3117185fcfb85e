#pragma once

#include <optional>

#include "screens/home/home_screen.h"

namespace screens {

// Shows a walk that another device has recorded, with the blocks that it has painted.
class WalkOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  bool IsWatched() const;

  void OnUpdate() override;

 private:
  engine::Steps Show();
  engine::Steps LetSee();
  void GoBack();
  void Stage(float nearest, float farthest);
  void Remember();
  bool HasGoneOn() const;

  float staged_ = 0;                       // distance of the camera while the walk is shown
  std::optional<engine::GeoPoint> stood_;  // where the player was then
  double activeAt_ = 0;                    // the game time at which the map was last in use
  double watchedUntil_ = 0;                // the game time until which the player looks at the walk
};

}  // namespace screens
