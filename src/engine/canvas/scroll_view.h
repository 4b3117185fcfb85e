#pragma once

#include "engine/canvas/slider.h"

namespace engine {

// ScrollView shows part of a larger content, which is moved by dragging, the wheel, arrow keys, scrollbars or
// code. After a flick, the content glides on. Only a drag takes it beyond its edge, and it springs back from
// there.
class ScrollView : public Component,
                   public LayoutController,
                   public LayoutListener,
                   public ResizeListener,
                   public PotentialDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public WheelHandler,
                   public ArrowHandler {
 public:
  enum class Movement { Unrestricted, Elastic, Clamped };
  enum class BarVisibility { Permanent, AutoHide, AutoHideAndExpandViewport };
  struct Bar {
    Ref<Scrollbar> bar;
    BarVisibility visibility = BarVisibility::Permanent;
    float spacing = 0;  // distance from the viewport, if that makes room for the bar
  };

  Ref<Rect> content;
  Ref<Rect> viewport;  // by default the view's own rectangle
  bool scrolls[2] = {true, true};
  Movement movement = Movement::Elastic;
  float elasticity = .1f;  // smoothing time for springing back, in seconds
  bool inertia = true;
  float deceleration = .135f;  // share of the speed that is left after a second
  float topDeceleration = 8;   // factor for the speed of GlideToTop
  float wheelSensitivity = 1;  // units per step of the wheel or of an arrow key
  float edgeTolerance = .001f;
  Bar bars[2];                      // horizontal, vertical; set them before the view is enabled
  Event<glm::vec2> onValueChanged;  // gets the normalised position

  // The scroll position is 0 at the left or lower end, and 1 at the right or upper end.
  glm::vec2 normalizedPosition();
  float normalizedPosition(int axis);
  void SetNormalizedPosition(float value, int axis);
  void SetNormalizedPosition(glm::vec2 value);

  glm::vec2 velocity() const { return velocity_; }
  void StopMovement();
  void GlideToTop();
  bool isDragging() const { return dragging_; }

  // Rows that handle touches themselves forward them to these functions.
  void OnInitializePotentialDrag(PointerEvent&) override;
  void OnBeginDrag(PointerEvent&) override;
  void OnDrag(PointerEvent&) override;
  void OnEndDrag(PointerEvent&) override;
  void OnWheel(PointerEvent& event) override { Turn(event.wheel); }
  bool TakesArrow(glm::vec2 way) const override;
  void OnArrow(glm::vec2 way) override { Turn({-way.x, way.y}); }

  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;
  void OnResized() override;
  void OnPostLayout() override;
  void Arrange(int axis) override;
  bool arrangesChildren() const override { return false; }

 protected:
  virtual void SetContentAnchoredPosition(glm::vec2 position);
  void UpdateBounds();
  glm::vec2 CalculateOffset(glm::vec2 delta) const;

 private:
  void Turn(glm::vec2 wheel);
  Rect& view() const;
  bool isActive() const { return isActiveAndEnabled() && content; }
  Area MeasureContent() const;
  void EnsureLaidOut();
  bool Needed(int axis) const;
  bool Expands(int axis) const;
  void UpdateBars(glm::vec2 offset);
  void UpdateBarVisibility();
  void Glide(glm::vec2 offset, float seconds);
  void Roll(float seconds);
  void Report(glm::vec2 offset);
  void Remember();

  Area viewBounds_, contentBounds_, formerView_, formerContent_;  // areas in the space of the viewport
  glm::vec2 formerPosition_{0};
  glm::vec2 velocity_{0};
  glm::vec2 dragStart_{0}, contentStart_{0};
  glm::vec2 wheelWay_{0};  // distance that wheel and keys still have to scroll
  float grip_ = 0;         // share of the drag's speed that the content takes over, per second
  bool dragging_ = false, letGo_ = false, toTop_ = false, laidOut_ = false;
  Event<float>::Id barListeners_[2] = {0, 0};
};

}  // namespace engine
