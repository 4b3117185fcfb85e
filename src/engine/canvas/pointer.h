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
  int button = 0;         // 0 is the primary button, and that of all fingers
  bool pressed = false;
  glm::vec2 wheel{0};  // steps since the last sample
};

// The data that a handler gets about a pointer. One PointerEvent lasts from press to release. Handlers may
// change usesDragThreshold and clicks, and also position before they pass the event to another handler.
struct PointerEvent {
  int id = 0;
  int button = 0;
  glm::vec2 position{0};  // pixels from the lower left corner
  glm::vec2 pressPosition{0};
  glm::vec2 delta{0};  // move since the last event of this pointer
  glm::vec2 wheel{0};
  glm::vec3 worldPosition{0};  // the point that was hit on an object in the field
  Ref<Object> hovered;         // object below the pointer now
  Ref<Object> pressed;         // object that got the press
  Ref<Object> dragged;         // object that gets the drag
  bool dragging = false;
  bool usesDragThreshold = true;
  bool clicks = true;  // the release may be a click

  bool isPrimary() const { return button == 0; }
  bool isMouse() const { return id == PointerSample::kMouse; }
};

// Interfaces for the kinds of pointer events. A component handles a kind by deriving from its interface. An
// event goes to the nearest object, from the hit one upwards, that handles its kind.
//
// The object that gets a press also gets the release, wherever the pointer is then. If it is still over the
// same object, a click follows, unless another object has taken the drag: then the release comes early,
// without a click. In the field, a drag never ends with a click, because it has moved the view.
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
// Called for a press that may become a drag, so that the handler can switch off the drag threshold.
struct PotentialDragHandler {
  virtual ~PotentialDragHandler() = default;
  virtual void OnInitializePotentialDrag(PointerEvent&) = 0;
};
struct BeginDragHandler {
  virtual ~BeginDragHandler() = default;
  virtual void OnBeginDrag(PointerEvent&) = 0;
};
// Only an object that handles this kind gets the events of a drag, from its beginning to its end.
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
  virtual bool TakesWheel() const { return true; }  // false: the next handler above gets the event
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

// Handles arrow keys; `way` is the direction on the screen. A key goes to the nearest handler that takes it,
// from the selected object upwards, or otherwise from the object below the mouse.
struct ArrowHandler {
  virtual ~ArrowHandler() = default;
  virtual bool TakesArrow(glm::vec2 way) const = 0;
  virtual void OnArrow(glm::vec2 way) = 0;
};

// Marks an object in which the player decides something, such as the buttons of a question. For a moment, it
// ignores a tap at the same place as the last one, so that the player can see it first. Unless a tap on a
// canvas has opened it, it may appear while the player is busy with something else: then it fades in, and
// ignores all taps until it is fully visible. Each tap or key in the meantime, other than Return, lets it
// fade in anew.
class Decision : public Component {
 public:
  bool isShown() const { return isSeen_ || !isChoice(); }
  bool isNew() const;
  void OnCreate() override;
  void OnEnable() override;
  void OnUpdate() override;

 protected:
  virtual bool isChoice() const { return true; }  // false: nothing can be decided by mistake
  double age() const;                             // seconds since it appeared

 private:
  bool isSeen_ = false;  // whether the player has opened it, or paused since
  double since_ = 0;
  double pause_ = 0;  // how much of that time has passed since it opened, and since the last tap or key
};

// PointerTrigger passes the pointer events of its object to listeners. It handles only the kinds that have a
// listener.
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
