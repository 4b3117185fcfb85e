#pragma once

#include <string>

#include "engine/scene/component.h"

namespace app {

// Shows a notice on the map while the position is unknown, for example in a long tunnel, and another one when
// it is known again. Belongs to the first scene.
class LostPosition : public engine::Component {
 public:
  // Returns the id of the text that tells the player what the game is waiting for.
  static const char* ReasonId();

  void OnUpdate() override;

 private:
  std::string reason_, told_;  // why the position is unknown, now and in the last notice; empty if known
  double reasonAt_ = 0;        // when `reason_` last changed
};

}  // namespace app
