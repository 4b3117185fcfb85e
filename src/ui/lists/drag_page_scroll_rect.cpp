#include "ui/lists/drag_page_scroll_rect.h"

#include <glm/geometric.hpp>

#include "engine/canvas/scroll_view.h"
#include "engine/canvas/slider.h"
#include "engine/scene/maths.h"
#include "engine/scene/now.h"
#include "framework/maths/interpolate.h"
#include "ui/widgets/sound_setting.h"

namespace ui {

namespace {

// Cosine between a drag and the vertical: below it, the drag turns the pages; above it, it can pick up a
// cell.
constexpr float kUpright = .5f;

}  // namespace

int DragPageScrollRect::NormalizePageNumber(int pageNumber) const {
  if (maxPageNumber_ == 0) return 0;
  return (pageNumber % maxPageNumber_ + maxPageNumber_) % maxPageNumber_;
}

void DragPageScrollRect::MovePage(int movement) {
  int page = currentPageNumber_ + movement;
  if (!m_IsEndless) page = std::clamp(page, 0, std::max(0, maxPageNumber_ - 1));
  if (page == currentPageNumber_) return GlideTo(PlaceOf(page));
  SoundSetting::PlaySound("SE_WINDOW_SWIPE");
  SetPage(page, false);
}

void DragPageScrollRect::SetPage(int newPageNumber, bool instant) {
  currentPageNumber_ = newPageNumber;
  onPageChanged.Raise(newPageNumber);
  if (instant) {
    target_.reset();
    jump_ = PlaceOf(newPageNumber);
  } else {
    GlideTo(PlaceOf(newPageNumber));
  }
}

void DragPageScrollRect::RefreshPage(int newPageNumber, int maxPageNumber) {
  maxPageNumber_ = maxPageNumber;
  if (m_ScrollPoint) {
    m_ScrollPoint->SetSize(1.f / std::max(1, maxPageNumber));
    m_ScrollPoint->SetSteps(maxPageNumber);
  }
  SetPage(newPageNumber, true);
}

void DragPageScrollRect::GlideTo(float place) {
  target_ = place;
  arrival_ = 0;
}

void DragPageScrollRect::Settle(float place) {
  int page = 0;
  if (maxPageNumber_ > 1) {
    page = static_cast<int>(engine::RoundHalfEven(place * (maxPageNumber_ - 1)));
    place = PlaceOf(page);
  }
  if (std::exchange(currentPageNumber_, page) != page) onPageChanged.Raise(page);
  GlideTo(place);
}

// ---- Drags

void DragPageScrollRect::OnBeginDrag(engine::PointerEvent& event) {
  if (maxPageNumber_ < 2) return;
  dragging_ = true;
  dragBegan_ = engine::RealTime();
  m_ScrollRect->OnBeginDrag(event);
}

void DragPageScrollRect::OnDrag(engine::PointerEvent& event) {
  if (dragging_) m_ScrollRect->OnDrag(event);
}

void DragPageScrollRect::OnEndDrag(engine::PointerEvent& event) {
  if (!std::exchange(dragging_, false)) return;
  m_ScrollRect->OnEndDrag(event);
  m_ScrollRect->StopMovement();  // from here on, a spring moves the view to a page
  const glm::vec2 way = event.position - event.pressPosition;
  const float length = glm::length(way);
  if (length > m_ScrollSpeedThreshold * (engine::RealTime() - dragBegan_) &&
      std::abs(way.y) < kUpright * length) {
    return MovePage(way.x >= 0 ? -1 : 1);
  }
  const float place = m_ScrollRect->normalizedPosition(0);
  Settle(m_IsEndless ? place : std::clamp(place, 0.f, 1.f));
}

void DragPageScrollRect::OnBeginDrag(engine::Object& cell, engine::PointerEvent& event) {
  const glm::vec2 way = event.position - event.pressPosition;
  const bool upright = std::abs(way.y) >= kUpright * glm::length(way);
  if (!m_DragAndDropView || !upright) return OnBeginDrag(event);
  m_DragAndDropView->OnBeginDragIcon(cell, event);
}

void DragPageScrollRect::OnDrag(engine::Object& cell, engine::PointerEvent& event) {
  OnDrag(event);
  if (m_DragAndDropView) m_DragAndDropView->OnDragIcon(cell, event);
}

void DragPageScrollRect::OnEndDrag(engine::Object& cell, engine::PointerEvent& event) {
  OnEndDrag(event);
  if (m_DragAndDropView) m_DragAndDropView->OnEndDragIcon(cell, event);
}

// ---- Each frame

void DragPageScrollRect::OnEnable() {
  if (!m_ScrollPoint) return;
  // The pages may have gone round: this stays in the same round.
  listener_ = m_ScrollPoint->onValueChanged.Add(*this, [this](float value) {
    Settle(value + PlaceOf(currentPageNumber_ - NormalizePageNumber(currentPageNumber_)));
  });
}

void DragPageScrollRect::OnDisable() {
  if (m_ScrollPoint) m_ScrollPoint->onValueChanged.Remove(listener_);
  dragging_ = false;
}

void DragPageScrollRect::OnLateUpdate() {
  if (jump_) {
    m_ScrollRect->SetNormalizedPosition(*std::exchange(jump_, {}), 0);
    ShowOnScrollPoint();
  }
  if (dragging_ || !target_) return;
  constexpr float kNear = 1e-5f;  // the page is reached at this share of the initial squared distance
  const float from = m_ScrollRect->normalizedPosition(0), target = *target_;
  const auto squared = [](float x) { return x * x; };
  if (arrival_ == 0) arrival_ = squared(target - from) * kNear;
  float place = framework::Interpolate::SpringLerp(from, target, m_ScrollStrength,
                                                   engine::Engine::Current().clock().delta);
  if (squared(target - place) <= arrival_) {
    place = target;
    target_.reset();
  }
  m_ScrollRect->SetNormalizedPosition(place, 0);
  ShowOnScrollPoint();
}

void DragPageScrollRect::ShowOnScrollPoint() {
  if (m_ScrollPoint && !m_ScrollPoint->isPressed()) {
    m_ScrollPoint->SetSilently(PlaceOf(NormalizePageNumber(currentPageNumber_)));
  }
}

}  // namespace ui
