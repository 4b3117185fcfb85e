#include "ui/gestures/double_click_recognizer.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/now.h"

namespace ui {

using engine::Finger;

void DoubleClickRecognizer::Begin(const Finger& finger) {
  m_Taps = 0;
  m_Down = false;
  m_StartPosition = finger.position;
  m_StartTime = m_LastTapTime = engine::GameTime();
}

void DoubleClickRecognizer::OnUpdate() {
  std::vector<const Finger*> down;
  for (const Finger& finger : engine::Input::Current().fingers()) {
    if (finger.phase != Finger::Ended && !finger.simulated) down.push_back(&finger);
  }
  constexpr float kSlip = .25f;  // seconds in which a second finger may brush the screen
  const bool tooMany =
      down.size() > 1 && std::ranges::any_of(down, [](auto f) { return f->seconds >= kSlip; });
  const Finger* finger = down.size() == 1 ? down.front() : nullptr;

  if (m_State == State::Done && down.empty()) m_State = State::Idle;
  if (m_State == State::Idle && finger != nullptr && finger->phase == Finger::Began) {
    Begin(*finger);
    m_State = State::Running;
  }
  if (m_State == State::Running) m_State = tooMany ? State::Done : Recognize(finger);
}

DoubleClickRecognizer::State DoubleClickRecognizer::Recognize(const Finger* finger) {
  const double now = engine::GameTime();
  const bool wasDown = std::exchange(m_Down, finger != nullptr);
  if (maxDuration > 0 && now - m_StartTime > maxDuration) return State::Done;
  if (maxDelayBetweenTaps > 0 && now - m_LastTapTime > maxDelayBetweenTaps) return State::Done;
  if (finger == nullptr) {
    if (wasDown) {
      ++m_Taps;
      m_LastTapTime = now;
    }
    return State::Running;
  }
  const float tolerance = moveTolerance * engine::Input::Current().screen().pixelsPerCentimetre;
  if (glm::distance(finger->position, m_StartPosition) >= tolerance) {
    Begin(*finger);
    m_Down = true;
    return State::Running;
  }
  if (wasDown || m_Taps == 0) return State::Running;
  onDoubleClick.Raise(m_StartPosition);
  return State::Done;
}

}  // namespace ui
