#pragma once

#include <string>

#include "engine/scene/component.h"

namespace app {

// A line on the map as long as nobody knows where the player is, in a long tunnel say, and one when that is
// over. Belongs to the first scene.
class LostPosition : public engine::Component {
 public:
  // The text that says what the game is waiting for.
  static const char* ReasonId();

  void OnUpdate() override;

 private:
  std::string reason_, told_;  // why it is lost, and what of that the player knows; empty: it isn't
  double reasonAt_ = 0;        // since when
};

}  // namespace app
