#pragma once

#include "engine/canvas/slider.h"

namespace engine {

// Shows part of a larger content, moved by dragging, the wheel, arrow keys, scrollbars or code. The content
// glides on after a flick and springs back over an edge, beyond which only a drag takes it.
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
    float spacing = 0;  // to the viewport, where that makes room for the bar
  };

  Ref<Rect> content;
  Ref<Rect> viewport;  // the view's own rectangle where none is set
  bool scrolls[2] = {true, true};
  Movement movement = Movement::Elastic;
  float elasticity = .1f;  // seconds of the spring back
  bool inertia = true;
  float deceleration = .135f;  // of the speed, left after a second
  float topDeceleration = 8;   // faster on the way to the top by this much
  float wheelSensitivity = 1;  // units a step, also of an arrow key
  float edgeTolerance = .001f;
  Bar bars[2];                      // horizontal, vertical; set them before the view is enabled
  Event<glm::vec2> onValueChanged;  // with the normalised position

  // 0 at the left or lower end, 1 at the right or upper one.
  glm::vec2 normalizedPosition();
  float normalizedPosition(int axis);
  void SetNormalizedPosition(float value, int axis);
  void SetNormalizedPosition(glm::vec2 value);

  glm::vec2 velocity() const { return velocity_; }
  void StopMovement();
  void GlideToTop();
  bool isDragging() const { return dragging_; }

  // Rows that take touches of their own forward them to these.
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

  Area viewBounds_, contentBounds_, formerView_, formerContent_;  // in the space of the viewport
  glm::vec2 formerPosition_{0};
  glm::vec2 velocity_{0};
  glm::vec2 dragStart_{0}, contentStart_{0};
  glm::vec2 wheelWay_{0};  // left of what wheel and keys have asked for
  float grip_ = 0;         // how fast the content takes over the speed of the drag: a share of it, a second
  bool dragging_ = false, letGo_ = false, toTop_ = false, laidOut_ = false;
  Event<float>::Id barListeners_[2] = {0, 0};
};

}  // namespace engine
