#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"

namespace field {

class GestureInput;

// Passes touches on the map to the camera rig on the same object: the number of fingers, and the drags of a
// single one. Touches that began on a canvas don't count. A drag with the right mouse button works like two
// fingers. If the mouse is released while it moves, the map glides on, as a list does.
class CameraGestures : public engine::Component {
 public:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  bool FollowRightButton(GestureInput& rig);  // returns whether the button was down
  void FollowFingers(GestureInput& rig);
  void TakeSpeed(GestureInput& rig, float seconds, bool isHeld);  // `seconds`: duration of the mouse's move
  void Glide(GestureInput& rig);

  bool rightButton_ = false;
  glm::vec2 pointer_{0};
  glm::vec2 speed_{0};  // speed of the ground, in units of groundMove per second
};

}  // namespace field
