#pragma once

#include "engine/canvas/pointer.h"

namespace ui {

// Raises an event when its element has been pressed for a while, and another one when it is released
// afterwards. If neither event has a listener, a long press counts as a tap.
//   None ── press ──▶ Check ── long enough ──▶ Enabled ── release ──▶ None
class LongTapReceiver : public engine::Component, public engine::PressHandler, public engine::ReleaseHandler {
 public:
  float m_LongTapDuration = .5f;  // seconds of real time
  engine::Event<engine::Object&> onBeginLongTap, onEndLongTap;

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnUpdate() override;
  void OnDisable() override { state_ = State::None; }  // needed, as a disabled element gets no release event

 protected:
  enum class State { None, Check, Enabled };
  virtual void OnTap() {}  // called if the finger lifts before the long tap begins

  State state_ = State::None;

 private:
  double lastTapTime_ = 0;
};

// Distinguishes a click, a long tap and a drag on its element, so that the rows of a list can be chosen and
// also drag the list. A drag cancels the other two; a long tap prevents the drag.
class TouchReceiver : public LongTapReceiver,
                      public engine::PotentialDragHandler,
                      public engine::DragHandler,
                      public engine::EndDragHandler {
 public:
  float m_DragDistanceThreshold = 10;  // pixels from the press at which a drag begins
  engine::Event<engine::Object&> onClick;
  // Raised when the player drags the element, so that the list around it can scroll.
  engine::Event<engine::Object&, engine::PointerEvent&> onInitializePotentialDrag, onBeginDrag, onDrag,
      onEndDrag;

  // Calls `open` after a click and after a long tap.
  void AddOpen(std::function<void()> open);

  void OnInitializePotentialDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;
  void OnDisable() override;

 protected:
  void OnTap() override { onClick.Raise(object()); }

 private:
  bool dragging_ = false;
};

}  // namespace ui
