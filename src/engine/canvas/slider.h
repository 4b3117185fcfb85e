#pragma once

#include "engine/canvas/selectable.h"

namespace engine {

enum class SlideDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom };
inline int AxisOf(SlideDirection d) { return d >= SlideDirection::BottomToTop ? 1 : 0; }
inline bool IsReversed(SlideDirection d) {
  return d == SlideDirection::RightToLeft || d == SlideDirection::TopToBottom;
}

// A control for a value between two limits, set by dragging or tapping. The fill reaches up to the value,
// where the handle is.
class Slider : public Selectable, public PotentialDragHandler, public DragHandler {
 public:
  Ref<Rect> fill, handle;  // each moves within its parent's rectangle
  Event<float> onValueChanged;

  float minimum() const { return minimum_; }
  float maximum() const { return maximum_; }
  void SetRange(float minimum, float maximum);  // clamps the value and reports a change
  void SetWholeNumbers(bool whole);
  void SetDirection(SlideDirection direction);

  float value() const { return value_; }
  void Set(float value) { Set(value, true); }
  void SetSilently(float value) { Set(value, false); }
  float normalizedValue() const;  // 0 to 1
  void SetNormalized(float value);

  void OnEnable() override;
  void OnPointerDown(PointerEvent&) override;
  void OnInitializePotentialDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;

 private:
  void Set(float value, bool notify);
  void UpdateVisuals();
  void Follow(const PointerEvent& event);

  SlideDirection direction_ = SlideDirection::LeftToRight;
  float minimum_ = 0, maximum_ = 1, value_ = 0;
  bool wholeNumbers_ = false;
  glm::vec2 grab_{0};
};

// A control that shows which part of a larger content is visible: `size` is the visible share, and `value`
// its position, each 0 to 1. A press beside the handle moves the handle there.
class Scrollbar : public Selectable, public PotentialDragHandler, public DragHandler, public ArrowHandler {
 public:
  Ref<Rect> handle;  // the handle's parent is the track
  Event<float> onValueChanged;

  SlideDirection direction() const { return direction_; }
  void SetDirection(SlideDirection direction);
  float value() const;  // rounded to the nearest step, if there are steps
  void Set(float value) { Set(value, true); }
  void SetSilently(float value) { Set(value, false); }
  float size() const { return size_; }
  void SetSize(float size);
  float minimumSize = 0;
  int steps() const { return steps_; }
  void SetSteps(int steps);  // 0 or 1: continuous

  void OnEnable() override;
  void OnPointerDown(PointerEvent&) override;
  void OnInitializePotentialDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  bool TakesArrow(glm::vec2 way) const override;
  void OnArrow(glm::vec2 way) override;

 private:
  void Set(float value, bool notify);
  void UpdateVisuals();
  bool MayDrag(const PointerEvent& event) const;
  void Follow(const PointerEvent& event);

  SlideDirection direction_ = SlideDirection::LeftToRight;
  float value_ = 0, size_ = .2f;
  int steps_ = 0;
  glm::vec2 grab_{0};  // where the handle is held, from its centre
};

}  // namespace engine
