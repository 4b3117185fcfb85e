#pragma once

#include <glm/vec2.hpp>

#include "engine/input/input.h"
#include "engine/scene/event.h"
#include "engine/scene/object.h"

namespace ui {

// Recognises two quick taps of one finger at nearly the same place, at the moment the second one touches
// down.
//   Idle ── press ──▶ Running ── second press ──▶ Done ── all fingers up ──▶ Idle
//                        └── too slow, too many fingers ──▶ Done
class DoubleClickRecognizer : public engine::Component {
 public:
  float moveTolerance = .5f;        // centimetres from the first touch; a press beyond it is a first one
  float maxDuration = 0;            // seconds for the whole; 0: no limit
  float maxDelayBetweenTaps = .5f;  // seconds; for the length of a press too

  engine::Event<glm::vec2> onDoubleClick;  // where it began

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
