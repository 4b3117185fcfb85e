#include <cmath>

#include "engine/canvas/slider.h"

namespace engine {

float Scrollbar::value() const {
  return steps_ < 2 ? value_ : std::nearbyint(value_ * (steps_ - 1)) / (steps_ - 1);
}

void Scrollbar::Set(float value, bool notify) {
  const float former = std::exchange(value_, glm::clamp(value, 0.f, 1.f));
  if (former == this->value()) return;
  UpdateVisuals();
  if (notify) onValueChanged.Raise(this->value());
}

void Scrollbar::SetSize(float size) {
  size = std::max(glm::clamp(size, 0.f, 1.f), minimumSize);
  if (std::exchange(size_, size) != size) UpdateVisuals();
}

void Scrollbar::SetSteps(int steps) {
  steps_ = steps;
  Set(value_);
  UpdateVisuals();
}

void Scrollbar::SetDirection(SlideDirection direction) {
  direction_ = direction;
  UpdateVisuals();
}

void Scrollbar::UpdateVisuals() {
  if (!handle) return;
  const int axis = AxisOf(direction_);
  const float moved = value() * (1 - size_);
  glm::vec2 from(0), to(1);
  from[axis] = IsReversed(direction_) ? 1 - moved - size_ : moved;
  to[axis] = from[axis] + size_;
  if (from != handle->anchorMin() || to != handle->anchorMax()) handle->SetAnchors(from, to);
}

void Scrollbar::OnEnable() {
  Selectable::OnEnable();
  UpdateVisuals();
}

bool Scrollbar::MayDrag(const PointerEvent& event) const {
  return event.isPrimary() && isUsable() && handle && handle->parent() != nullptr;
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (!MayDrag(event)) return;
  grab_ = {0, 0};
  if (handle->ContainsScreenPoint(event.position)) {
    grab_ = *handle->ScreenToLocal(event.position) - handle->area().centre();
  } else {
    Follow(event);
  }
}

void Scrollbar::OnInitializePotentialDrag(PointerEvent& event) { event.usesDragThreshold = false; }

void Scrollbar::OnDrag(PointerEvent& event) {
  if (MayDrag(event)) Follow(event);
}

void Scrollbar::Follow(const PointerEvent& event) {
  const Rect& track = *handle->parent();
  const int axis = AxisOf(direction_);
  const auto local = track.ScreenToLocal(event.position);
  const float travel = track.size()[axis] * (1 - size_);
  if (!local || travel <= 0) return;
  const float from = (*local - grab_)[axis] - track.area().min[axis] - track.size()[axis] * size_ / 2;
  const float value = from / travel;
  Set(IsReversed(direction_) ? 1 - value : value);
}

bool Scrollbar::TakesArrow(glm::vec2 way) const {
  return isUsable() && size_ < 1 && way[AxisOf(direction_)] != 0;
}

void Scrollbar::OnArrow(glm::vec2 way) {
  constexpr float kContinuous = .1f;
  const float step =
      steps_ > 1 ? 1.f / (steps_ - 1) : std::min(kContinuous, size_);  // so that no content is skipped
  const float along = way[AxisOf(direction_)];
  Set(value() + (IsReversed(direction_) ? -along : along) * step);
}

}  // namespace engine
