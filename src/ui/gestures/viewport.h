#pragma once

#include "engine/canvas/canvas.h"

namespace ui {

// Fits what the camera on its object draws into a region of a canvas, marked by two corners.
class Viewport : public engine::Component {
 public:
  engine::Ref<engine::Canvas> m_Canvas;  // the nearest one above where none is set
  engine::Ref<engine::Object> m_TopLeft, m_BottomRight;
  float m_FullSize = 1;  // the camera's orthographic size for the full height of the screen
  bool m_Debug = false;  // fits again in every frame

  void Setup(engine::Canvas& canvas, engine::Object& topLeft, engine::Object& bottomRight);
  void Setup();

  void OnStart() override;
  void OnLateUpdate() override;
};

}  // namespace ui
