#pragma once

#include "engine/canvas/slider.h"

namespace ui {

// A scrollbar that shows a point instead of a range: its marker is exactly at the value, from one end of the
// track to the other. It can wrap around at the ends.
class ScrollPoint : public engine::Scrollbar {
 public:
  engine::Ref<engine::Rect> m_HandleRect;  // the marker, a child of the bar's invisible handle
  bool m_Clamp = true;                     // false: dragging beyond one end continues at the other

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnLateUpdate() override;

 private:
  float dragBegan_ = 0;
};

}  // namespace ui
