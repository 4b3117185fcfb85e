#pragma once

#include "engine/canvas/names.h"
#include "engine/canvas/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/curve.h"

namespace ui {

// Fires again and again while its element is held, faster and faster where the curve says so. A short tap
// fires once, when it ends. Without a repetition the press may still be a click.
class RepeatTrigger : public engine::Component, public engine::PressHandler, public engine::ReleaseHandler {
 public:
  bool m_FiresOnTap = true;
  float m_Delay = .5f;        // seconds of real time before the first one
  float m_Interval = .1f;     // between the others
  float m_CurveSpeed = 0;     // of the way along the curve, a second
  float m_IntervalSpeed = 0;  // seconds that the curve takes off the interval at its value 1
  engine::Curve m_IntervalCurve = engine::Curve::Linear(0, 0, 1, 1);
  engine::Event<engine::Object&> onRepeatEvent;

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnUpdate() override;
  void OnDisable() override { touch_ = false; }  // the release won't come

 private:
  bool touch_ = false;
  bool isRepeatFire_ = false;  // since the press
  double lastTapTime_ = 0;     // of the press or the last firing
  float checkTime_ = 0;
  float curveRate_ = 0;
  float currentInterval_ = 0;
};

// Clicks a button again and again while it is held, in the end in every frame.
void RepeatWhileHeld(engine::Button& button, float interval);

}  // namespace ui
