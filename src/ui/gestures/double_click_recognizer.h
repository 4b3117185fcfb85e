#pragma once

#include <glm/vec2.hpp>

#include "engine/input/input.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace ui {

// Recognises two quick taps of one finger at nearly the same place, as soon as the second one touches the
// screen.
//   Idle ── press ──▶ Running ── second press ──▶ Done ── all fingers up ──▶ Idle
//                        └── too slow, too many fingers ──▶ Done
class DoubleClickRecognizer : public engine::Component {
 public:
  float moveTolerance = .5f;        // centimetres; a second tap farther away counts as a new first tap
  float maxDuration = 0;            // limit for both taps in seconds; 0: none
  float maxDelayBetweenTaps = .5f;  // seconds; also limits the length of a press

  engine::Event<glm::vec2> onDoubleClick;  // raised with the place of the first touch

  void OnUpdate() override;
  void OnDisable() override { state_ = State::Idle; }

 private:
  enum class State { Idle, Running, Done };
  void Begin(const engine::Finger& finger);
  State Recognize(const engine::Finger* finger);

  State state_ = State::Idle;
  int taps_ = 0;
  bool down_ = false;
  glm::vec2 startPosition_{0};
  double startTime_ = 0, lastTapTime_ = 0;
};

}  // namespace ui
