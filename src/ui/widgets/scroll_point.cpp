#include "ui/widgets/scroll_point.h"

namespace ui {

void ScrollPoint::OnPointerDown(engine::PointerEvent& event) {
  Scrollbar::OnPointerDown(event);
  dragBegan_ = value();
}

void ScrollPoint::OnDrag(engine::PointerEvent& event) {
  if (m_Clamp) return Scrollbar::OnDrag(event);
  if (!event.isPrimary() || !isUsable() || !handle || size() >= 1) return;
  const engine::Rect& track = *handle->parent();
  const auto from = track.ScreenToLocal(event.pressPosition);
  const auto to = track.ScreenToLocal(event.position);
  if (!from || !to) return;
  const int axis = AxisOf(direction());
  const float way = (*to - *from)[axis] / (track.size()[axis] * (1 - size()));
  const float place = dragBegan_ + (IsReversed(direction()) ? -way : way);
  Set(place - std::floor(place));
}

void ScrollPoint::OnLateUpdate() {
  if (!m_HandleRect) return;
  glm::vec2 from(0), to(1);
  const int axis = AxisOf(direction());
  from[axis] = to[axis] = IsReversed(direction()) ? 1 - value() : value();
  if (from != m_HandleRect->anchorMin() || to != m_HandleRect->anchorMax())
    m_HandleRect->SetAnchors(from, to);
}

}  // namespace ui
