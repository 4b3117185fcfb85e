#pragma once

#include "engine/canvas/names.h"
#include "engine/canvas/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/curve.h"

namespace ui {

// Raises an event repeatedly while the player presses its element, faster and faster. A short tap raises it
// once, when the finger lifts.
class RepeatTrigger : public engine::Component, public engine::PressHandler, public engine::ReleaseHandler {
 public:
  bool m_FiresOnTap = true;
  float m_Delay = .5f;        // seconds of real time until it first fires
  float m_Interval = .1f;     // seconds between the following times
  float m_CurveSpeed = 0;     // progress along the curve per second
  float m_IntervalSpeed = 0;  // seconds by which the interval gets shorter until the end of the curve
  engine::Curve m_IntervalCurve = engine::Curve::Linear(0, 0, 1, 1);
  engine::Event<engine::Object&> onRepeatEvent;

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnUpdate() override;
  void OnDisable() override { touch_ = false; }  // needed, as a disabled element gets no release event

 private:
  bool touch_ = false;
  bool isRepeatFire_ = false;  // whether the trigger has fired since the press
  double lastTapTime_ = 0;     // time of the press or the last firing
  float checkTime_ = 0;
  float curveRate_ = 0;
  float currentInterval_ = 0;
};

// Clicks a button repeatedly while it is held, faster and faster, up to once a frame.
void RepeatWhileHeld(engine::Button& button, float interval);

}  // namespace ui
