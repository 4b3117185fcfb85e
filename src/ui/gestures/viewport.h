#pragma once

#include "engine/canvas/canvas.h"

namespace ui {

// Makes the camera on its object draw only into a region of a canvas, instead of the whole screen.
class Viewport : public engine::Component {
 public:
  engine::Ref<engine::Rect> m_Region;
  float m_FullSize = 1;  // the orthographic size that the camera would have on the whole screen

  void OnLateUpdate() override;
  void OnDisable() override;
};

}  // namespace ui
