#include "ui/gestures/repeat_trigger.h"

#include <algorithm>

#include "engine/canvas/selectable.h"
#include "engine/scene/now.h"

namespace ui {

void RepeatTrigger::OnPointerDown(engine::PointerEvent& event) {
  if (!event.isPrimary() || !event.clicks) return;
  touch_ = true;
  isRepeatFire_ = false;
  checkTime_ = m_Delay;
  lastTapTime_ = engine::RealTime();
  curveRate_ = 0;
  currentInterval_ = m_Interval;
}

void RepeatTrigger::OnUpdate() {
  if (!touch_) return;
  const engine::Clock& clock = engine::Engine::Current().clock();
  if (clock.realtime - lastTapTime_ >= checkTime_) {
    checkTime_ = currentInterval_;
    lastTapTime_ = clock.realtime;
    isRepeatFire_ = true;
    onRepeatEvent.Raise(object());
  }
  curveRate_ = std::clamp(curveRate_ + m_CurveSpeed * clock.delta, 0.f, 1.f);
  currentInterval_ = m_Interval - m_IntervalCurve(curveRate_) * m_IntervalSpeed;
}

void RepeatTrigger::OnPointerUp(engine::PointerEvent& event) {
  if (!event.isPrimary() || !std::exchange(touch_, false)) return;
  event.clicks &= !isRepeatFire_;
  if (!isRepeatFire_ && m_FiresOnTap) onRepeatEvent.Raise(object());
}

void RepeatWhileHeld(engine::Button& button, float interval) {
  auto& trigger = button.object().Add<RepeatTrigger>();
  trigger.m_FiresOnTap = false;
  trigger.m_Interval = trigger.m_IntervalSpeed = interval;
  trigger.m_CurveSpeed = .25f;
  trigger.onRepeatEvent.AddFixed([&button](engine::Object&) { button.Click(); });
}

}  // namespace ui
