#pragma once

#include <cstddef>

#include "screens/home/home_screen.h"

namespace screens {

// Shows a walk that another device has recorded, with the blocks that it has painted.
class WalkOnMap : public HomePart {
 public:
  using HomePart::HomePart;

  void OnUpdate() override;

 private:
  engine::Steps Show();
  void Stage();

  std::size_t shown_ = 0;  // positions of the walk that were in view
  double shownAt_ = 0;     // the game time then
  double activeAt_ = 0;    // the game time at which the player last moved the figure or the map
};

}  // namespace screens
