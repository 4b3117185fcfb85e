#include "engine/canvas/slider.h"

#include <cmath>

namespace engine {

void Slider::SetRange(float minimum, float maximum) {
  minimum_ = minimum;
  maximum_ = maximum;
  Set(value_);
  UpdateVisuals();
}

void Slider::SetWholeNumbers(bool whole) {
  wholeNumbers_ = whole;
  Set(value_);
}

void Slider::SetDirection(SlideDirection direction) {
  direction_ = direction;
  UpdateVisuals();
}

void Slider::Set(float value, bool notify) {
  if (wholeNumbers_) value = std::nearbyint(value);
  value = std::max(minimum_, std::min(value, maximum_));
  if (value == value_) return;
  value_ = value;
  UpdateVisuals();
  if (notify) onValueChanged.Raise(value);
}

float Slider::normalizedValue() const {
  return minimum_ == maximum_ ? 0 : (value_ - minimum_) / (maximum_ - minimum_);
}

void Slider::SetNormalized(float value) { Set(glm::mix(minimum_, maximum_, value)); }

void Slider::UpdateVisuals() {
  const int axis = AxisOf(direction_);
  const float at = IsReversed(direction_) ? 1 - normalizedValue() : normalizedValue();
  if (fill) {
    glm::vec2 from(0), to(1);
    (IsReversed(direction_) ? from : to)[axis] = at;
    fill->SetAnchors(from, to);
    fill->object().SetActive(normalizedValue() > 0);  // an empty fill would still show its round ends
  }
  if (handle) {
    glm::vec2 from(0), to(1);
    from[axis] = to[axis] = at;
    handle->SetAnchors(from, to);
  }
}

void Slider::OnEnable() {
  Selectable::OnEnable();
  UpdateVisuals();
}

void Slider::OnPointerDown(PointerEvent& event) {
  Selectable::OnPointerDown(event);
  if (!event.isPrimary() || !isUsable()) return;
  // While it is dragged, the handle stays below the pointer at the point where it was grabbed. A press beside
  // the handle moves the handle there.
  grab_ = {0, 0};
  if (handle && handle->ContainsScreenPoint(event.position)) {
    grab_ = *handle->ScreenToLocal(event.position) - handle->area().centre();
  } else {
    Follow(event);
  }
}

void Slider::OnInitializePotentialDrag(PointerEvent& event) { event.usesDragThreshold = false; }

void Slider::OnDrag(PointerEvent& event) {
  if (event.isPrimary() && isUsable()) Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
  const Ref<Rect>& moved = handle ? handle : fill;
  const Rect* track = moved ? moved->parent() : nullptr;
  if (track == nullptr) return;
  const int axis = AxisOf(direction_);
  const auto local = track->ScreenToLocal(event.position);
  const float length = track->size()[axis];
  if (!local || length <= 0) return;
  const float at = glm::clamp(((*local - grab_)[axis] - track->area().min[axis]) / length, 0.f, 1.f);
  SetNormalized(IsReversed(direction_) ? 1 - at : at);
}

}  // namespace engine
