#pragma once

#include "engine/canvas/pointer.h"

namespace ui {

// Tells when its element is held for a while, and when it is let go after that. Where nobody listens to that,
// a slow tap is a tap.
//   None ── press ──▶ Check ── long enough ──▶ Enabled ── release ──▶ None
class LongTapReceiver : public engine::Component, public engine::PressHandler, public engine::ReleaseHandler {
 public:
  float m_LongTapDuration = .5f;  // seconds of real time
  engine::Event<engine::Object&> onBeginLongTap, onEndLongTap;

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnUpdate() override;
  void OnDisable() override { state_ = State::None; }  // the release won't come

 protected:
  enum class State { None, Check, Enabled };
  virtual void OnTap() {}  // let go before the long tap

  State state_ = State::None;

 private:
  double lastTapTime_ = 0;
};

// Tells a click, a long tap and a drag of its element apart, so that rows of a list can be chosen and the
// list be moved by them. A drag ends the other two; a long tap holds off the drag.
class TouchReceiver : public LongTapReceiver,
                      public engine::PotentialDragHandler,
                      public engine::DragHandler,
                      public engine::EndDragHandler {
 public:
  float m_DragDistanceThreshold = 10;  // pixels from the press
  engine::Event<engine::Object&> onClick;
  // For the list around the element, which gets every drag that its rows forward.
  engine::Event<engine::Object&, engine::PointerEvent&> onInitializePotentialDrag, onBeginDrag, onDrag,
      onEndDrag;

  // For what a click and a long tap do alike.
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
