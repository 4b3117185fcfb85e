#include "ui/gestures/double_click_recognizer.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/now.h"

namespace ui {

using engine::Finger;

void DoubleClickRecognizer::Begin(const Finger& finger) {
  taps_ = 0;
  down_ = false;
  startPosition_ = finger.position;
  startTime_ = lastTapTime_ = engine::GameTime();
}

void DoubleClickRecognizer::OnUpdate() {
  std::vector<const Finger*> down;
  for (const Finger& finger : engine::Input::Current().fingers()) {
    if (finger.phase != Finger::Ended && !finger.simulated && !finger.onCanvas) down.push_back(&finger);
  }
  constexpr float kSlip = .25f;  // several fingers are too many once one has been down this many seconds
  const bool tooMany =
      down.size() > 1 && std::ranges::any_of(down, [](auto f) { return f->seconds >= kSlip; });
  const Finger* finger = down.size() == 1 ? down.front() : nullptr;

  if (state_ == State::Done && down.empty()) state_ = State::Idle;
  if (state_ == State::Idle && finger != nullptr && finger->phase == Finger::Began) {
    Begin(*finger);
    state_ = State::Running;
  }
  if (state_ == State::Running) state_ = tooMany ? State::Done : Recognize(finger);
}

DoubleClickRecognizer::State DoubleClickRecognizer::Recognize(const Finger* finger) {
  const double now = engine::GameTime();
  const bool wasDown = std::exchange(down_, finger != nullptr);
  if (maxDuration > 0 && now - startTime_ > maxDuration) return State::Done;
  if (maxDelayBetweenTaps > 0 && now - lastTapTime_ > maxDelayBetweenTaps) return State::Done;
  if (finger == nullptr) {
    if (wasDown) {
      ++taps_;
      lastTapTime_ = now;
    }
    return State::Running;
  }
  const float tolerance = moveTolerance * engine::Input::Current().screen().pixelsPerCentimetre;
  if (glm::distance(finger->position, startPosition_) >= tolerance) {
    Begin(*finger);
    down_ = true;
    return State::Running;
  }
  if (wasDown || taps_ == 0) return State::Running;
  onDoubleClick.Raise(startPosition_);
  return State::Done;
}

}  // namespace ui
