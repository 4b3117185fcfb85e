#pragma once

#include <cstddef>
#include <optional>

#include "screens/home/home_screen.h"

namespace screens {

// Shows a walk that another device has recorded, with the blocks that it has painted.
class WalkOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  void OnUpdate() override;

 private:
  engine::Steps Show();
  engine::Steps LetSee();
  void EndShowing();
  void GoBack();
  void Stage(float nearest, float farthest);
  void Remember();
  bool HasGoneOn() const;
  bool IsThere() const;

  float staged_ = 0;                       // distance of the camera while the walk is shown
  std::optional<engine::GeoPoint> stood_;  // where the player was then
  std::size_t shown_ = 0;                  // positions of the walk that were in view
  bool isInterrupted_ = false;             // whether a window or another mode has come since then
  double activeAt_ = 0;                    // the game time at which the map was last in use
};

}  // namespace screens
