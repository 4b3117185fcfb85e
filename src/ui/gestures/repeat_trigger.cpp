#include "ui/gestures/repeat_trigger.h"

#include <algorithm>

#include "engine/canvas/selectable.h"
#include "engine/scene/now.h"

namespace ui {

void RepeatTrigger::OnPointerDown(engine::PointerEvent& event) {
  if (!event.isPrimary()) return;
  m_Touch = true;
  m_isRepeatFire = false;
  m_CheckTime = m_Delay;
  m_LastTapTime = engine::RealTime();
  m_CurveRate = 0;
  m_CurrentInterval = m_Interval;
}

void RepeatTrigger::OnUpdate() {
  if (!m_Touch) return;
  const engine::Clock& clock = engine::Engine::Current().clock();
  if (clock.realtime - m_LastTapTime >= m_CheckTime) {
    m_CheckTime = m_CurrentInterval;
    m_LastTapTime = clock.realtime;
    m_isRepeatFire = true;
    onRepeatEvent.Raise(object());
  }
  m_CurveRate = std::clamp(m_CurveRate + m_CurveSpeed * clock.delta, 0.f, 1.f);
  m_CurrentInterval = m_Interval - m_IntervalCurve(m_CurveRate) * m_IntervalSpeed;
}

void RepeatTrigger::OnPointerUp(engine::PointerEvent& event) {
  if (!event.isPrimary() || !std::exchange(m_Touch, false)) return;
  event.clicks &= !m_isRepeatFire;
  if (!m_isRepeatFire && m_FiresOnTap) onRepeatEvent.Raise(object());
}

void RepeatWhileHeld(engine::Button& button, float interval) {
  auto& trigger = button.object().Add<RepeatTrigger>();
  trigger.m_FiresOnTap = false;
  trigger.m_Interval = interval;
  trigger.onRepeatEvent.AddFixed([&button](engine::Object&) { button.Click(); });
}

}  // namespace ui
