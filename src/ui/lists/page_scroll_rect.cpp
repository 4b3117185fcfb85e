#include "ui/lists/page_scroll_rect.h"

#include "engine/scene/now.h"

namespace ui {

using engine::PointerEvent;

void PageScrollRect::SetMovePage(int axis, int index) {
  if (index >= 0 && index < Pages(axis)) index_[axis] = index;
}

// Selects the page that is nearest to the scroll position, horizontally and vertically.
void PageScrollRect::Snap() {
  for (int axis : {0, 1}) {
    const float page = normalizedPosition(axis) * (Pages(axis) - 1);
    index_[axis] = std::clamp(static_cast<int>(std::floor(page + .5f)), 0, std::max(0, Pages(axis) - 1));
  }
}

void PageScrollRect::OnBeginDrag(PointerEvent& event) {
  dragStartPos_ = normalizedPosition();
  ScrollView::OnBeginDrag(event);
  dragBegan_ = engine::GameTime();
}

void PageScrollRect::OnEndDrag(PointerEvent& event) {
  if (!isDragging()) return;
  ScrollView::OnEndDrag(event);
  StopMovement();
  const bool isFlick = engine::GameTime() - dragBegan_ <= m_FlickMaxTime;
  if (!m_MayFlick || !isFlick) return Snap();
  const glm::vec2 way = normalizedPosition() - dragStartPos_;
  for (int axis : {0, 1}) {
    if (std::abs(way[axis]) > m_FlickDistance) SetMovePage(axis, index_[axis] + (way[axis] > 0 ? 1 : -1));
  }
}

void PageScrollRect::OnUpdate() {
  if (isDragging()) return;
  const float part = std::min(1.f, m_Smooth * engine::Engine::Current().clock().delta);
  for (int axis : {0, 1}) {
    constexpr float kThere = 1e-5f;
    const float now = normalizedPosition(axis), way = PlaceOf(axis, index_[axis]) - now;
    if (scrolls[axis] && std::abs(way) > kThere) SetNormalizedPosition(now + way * part, axis);
  }
}

}  // namespace ui
