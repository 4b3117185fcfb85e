#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"

namespace field {

class GestureInput;

// Hands what the fingers do on the map to the camera rig on the same object: how many there are, and the drag
// of a single one. What began on the canvas belongs to it. A mouse drags with its right button as two fingers
// do, and what it lets go of while it moves glides on as a list does.
class CameraGestures : public engine::Component {
 public:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  bool FollowRightButton(GestureInput& rig);  // whether it was down in this frame
  void FollowFingers(GestureInput& rig);
  void TakeSpeed(GestureInput& rig, float seconds, bool isHeld);  // in which the mouse has gone its way
  void Glide(GestureInput& rig);

  bool rightButton_ = false;
  glm::vec2 pointer_{0};
  glm::vec2 speed_{0};  // of the ground, in the rig's wishes a second
};

}  // namespace field
