#pragma once

#include "engine/scene/component.h"

namespace App::Field::Maps {

// Hands what the fingers do on the map to the camera rig on the same object: how many there are, and the drag
// of a single one. Fingers that touched down on the canvas belong to it.
class CameraGestures : public engine::Component {
 public:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  bool m_OnCanvas = false;
};

}  // namespace App::Field::Maps
