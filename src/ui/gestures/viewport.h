#pragma once

#include "engine/canvas/canvas.h"

namespace ui {

// Keeps what the camera on its object draws within a region of a canvas. Without it, the camera has the whole
// screen again.
class Viewport : public engine::Component {
 public:
  engine::Ref<engine::Rect> m_Region;
  float m_FullSize = 1;  // an orthographic camera's size for the full height of the screen

  void OnLateUpdate() override;
  void OnDisable() override;
};

}  // namespace ui
