#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <string_view>

#include "engine/canvas/rect.h"
#include "engine/scene/event.h"

namespace engine {

// The state of one pointer at a moment, as the devices give it. Pointer 0 is the mouse, which also hovers;
// fingers count from 1 and are gone once released.
struct PointerSample {
  static constexpr int kMouse = 0;
  int id = kMouse;
  glm::vec2 position{0};  // pixels from the lower left corner
  int button = 0;         // 0 is the primary one; a finger is always that
  bool pressed = false;
  glm::vec2 wheel{0};  // steps since the last sample
};

// What a handler learns of a pointer. One object serves a pointer from press to release; handlers may change
// usesDragThreshold, clicks, and position for those that they pass it on to.
struct PointerEvent {
  int id = 0;
  int button = 0;
  glm::vec2 position{0};  // pixels from the lower left corner
  glm::vec2 pressPosition{0};
  glm::vec2 delta{0};  // since the last event of this pointer
  glm::vec2 wheel{0};
  glm::vec3 worldPosition{0};  // of the hit, for objects in the field
  Ref<Object> hovered;         // what lies below the pointer now
  Ref<Object> pressed;         // who got the press
  Ref<Object> dragged;         // who gets the drag
  bool dragging = false;
  bool usesDragThreshold = true;
  bool clicks = true;  // the release may be a click

  bool isPrimary() const { return button == 0; }
  bool isMouse() const { return id == PointerSample::kMouse; }
};

// Components take part by deriving from the kinds they handle. An event goes to the nearest object, from the
// hit one upwards, that handles its kind.
//
// A press goes with a later release to the same object, wherever the pointer ends. A click follows when it
// ends over the same object, unless another object has taken the drag: that cancels the press with an early
// release. In the field no drag ends with a click: it has moved the view.
struct EnterHandler {
  virtual ~EnterHandler() = default;
  virtual void OnPointerEnter(PointerEvent&) = 0;
};
struct ExitHandler {
  virtual ~ExitHandler() = default;
  virtual void OnPointerExit(PointerEvent&) = 0;
};
struct PressHandler {
  virtual ~PressHandler() = default;
  virtual void OnPointerDown(PointerEvent&) = 0;
};
struct ReleaseHandler {
  virtual ~ReleaseHandler() = default;
  virtual void OnPointerUp(PointerEvent&) = 0;
};
struct ClickHandler {
  virtual ~ClickHandler() = default;
  virtual void OnPointerClick(PointerEvent&) = 0;
};
// A press that may become a drag: the moment to switch off the drag threshold.
struct PotentialDragHandler {
  virtual ~PotentialDragHandler() = default;
  virtual void OnInitializePotentialDrag(PointerEvent&) = 0;
};
struct BeginDragHandler {
  virtual ~BeginDragHandler() = default;
  virtual void OnBeginDrag(PointerEvent&) = 0;
};
// Who handles this kind gets the whole drag.
struct DragHandler {
  virtual ~DragHandler() = default;
  virtual void OnDrag(PointerEvent&) = 0;
};
struct EndDragHandler {
  virtual ~EndDragHandler() = default;
  virtual void OnEndDrag(PointerEvent&) = 0;
};
struct WheelHandler {
  virtual ~WheelHandler() = default;
  virtual bool TakesWheel() const { return true; }  // else it goes on to the next one above
  virtual void OnWheel(PointerEvent&) = 0;
};
struct SelectHandler {
  virtual ~SelectHandler() = default;
  virtual void OnSelect() = 0;
};
struct DeselectHandler {
  virtual ~DeselectHandler() = default;
  virtual void OnDeselect() = 0;
};
struct SubmitHandler {
  virtual ~SubmitHandler() = default;
  virtual void OnSubmit() = 0;
};

// An arrow key, with its way on the screen, goes to the nearest one that takes it: from what is selected
// upwards, else from what lies below the mouse.
struct ArrowHandler {
  virtual ~ArrowHandler() = default;
  virtual bool TakesArrow(glm::vec2 way) const = 0;
  virtual void OnArrow(glm::vec2 way) = 0;
};

// A Decision marks what holds buttons or boxes that decide something. A tap there at the place of the one
// before does nothing until the player can have seen what has come.
class Decision : public Component {
 public:
  virtual bool isUnseen() const;
  void OnEnable() override;

 private:
  double shownAt_ = 0;
};

// Hands the pointer events of its object to listeners, which may be replaced as a set. It handles only the
// kinds that somebody listens to.
class PointerTrigger : public Component {
 public:
  enum Kind { Enter, Exit, Press, Release, Click, PotentialDrag, BeginDrag, Drag, EndDrag, Wheel, kCount };
  using Listener = std::function<void(PointerEvent&)>;

  void Add(Kind kind, Listener listener) { events_[kind].Add(std::move(listener)); }
  void RemoveAll();
  const Event<PointerEvent&>& on(Kind kind) const { return events_[kind]; }

 private:
  Event<PointerEvent&> events_[kCount];
};

}  // namespace engine
