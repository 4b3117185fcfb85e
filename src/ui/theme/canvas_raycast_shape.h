#pragma once

#include "engine/canvas/graphic.h"

namespace ui::theme {

// Takes touches only within an ellipse around its pivot.
class CanvasRaycastShape : public engine::Component, public engine::HitFilter {
 public:
  glm::vec2 m_Radius{0};  // 0: half the size of the rectangle

  bool IsRaycastLocationValid(glm::vec2 screen) const override {
    const engine::Rect& rect = engine::RectOf(object());
    const auto at = rect.ScreenToLocal(screen);
    if (!at) return false;
    const glm::vec2 way = *at / (m_Radius.x > 0 && m_Radius.y > 0 ? m_Radius : rect.size() / 2.f);
    return way.x * way.x + way.y * way.y <= 1;
  }
};

}  // namespace ui::theme
