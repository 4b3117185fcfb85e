#pragma once

#include <glm/vec2.hpp>

#include "engine/scene/component.h"

namespace field {

class GestureInput;

// Hands what the fingers do on the map to the camera rig on the same object: how many there are, and the drag
// of a single one. What began on the canvas belongs to it. A mouse drags with its right button as two fingers
// do.
class CameraGestures : public engine::Component {
 public:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  void FollowMouse(GestureInput& rig);
  void FollowFingers(GestureInput& rig);

  bool m_OnCanvas = false;
  bool m_RightButton = false;
  glm::vec2 m_Pointer{0};
};

}  // namespace field
