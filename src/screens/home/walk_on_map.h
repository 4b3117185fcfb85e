#pragma once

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
  void Stage();

  std::optional<double> shownAt_;  // game time at which the walk was in view
};

}  // namespace screens
