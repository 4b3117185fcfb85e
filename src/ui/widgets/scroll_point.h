#pragma once

#include "engine/canvas/slider.h"

namespace ui {

// A scrollbar that shows a place instead of a part: its marker stands exactly at the value, from one end of
// the track to the other. It may go round.
class ScrollPoint : public engine::Scrollbar {
 public:
  engine::Ref<engine::Rect> m_HandleRect;  // the marker, a child of the bar's invisible handle
  bool m_Clamp = true;                     // else dragging beyond an end goes on at the other one

  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnLateUpdate() override;

 private:
  float dragBegan_ = 0;
};

}  // namespace ui
