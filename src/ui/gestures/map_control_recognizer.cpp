#include "ui/gestures/map_control_recognizer.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/scene/maths.h"

namespace ui {

using engine::Finger;

namespace {

glm::vec2 Normalise(const glm::vec2& v) { return glm::vec2(engine::Normalise(glm::vec3(v, 0))); }

// Returns the angle between two directions in degrees, counter-clockwise.
float SignedAngle(const glm::vec2& from, const glm::vec2& to) {
  return glm::degrees(std::atan2(from.x * to.y - from.y * to.x, glm::dot(from, to)));
}

bool AllMoving(const Finger& a, const Finger& b) {
  return a.phase == Finger::Moved && b.phase == Finger::Moved;
}

// Whether both fingers have moved in about the same direction since they touched the screen.
bool SameDirection(const Finger& a, const Finger& b) {
  constexpr float kAtLeast = .65f;  // the cosine of about 49 degrees
  return glm::dot(Normalise(a.position - a.start), Normalise(b.position - b.start)) >= kAtLeast;
}

}  // namespace

bool MapControlRecognizer::CanBegin(const Fingers& fingers) const {
  const Finger &a = *fingers[0], &b = *fingers[1];
  const float pixels = engine::Input::Current().screen().pixelsPerCentimetre;
  if (AllMoving(a, b)) {
    const float moved = (glm::distance(a.position, a.start) + glm::distance(b.position, b.start)) / 2;
    if (moved >= moveTolerance * pixels && (!needsSameDirection || SameDirection(a, b))) return true;

    const glm::vec2 before = a.start - b.start, now = a.position - b.position;
    const float least = minDistance * pixels;
    if (std::abs(glm::dot(before, before) - glm::dot(now, now)) >= least * least) return true;
  }
  return std::abs(SignedAngle(a.start - b.start, a.position - b.position)) >= minRotation;
}

void MapControlRecognizer::OnUpdate() {
  Fingers fingers{};
  std::size_t count = 0;
  for (const Finger& finger : engine::Input::Current().fingers()) {
    if (finger.phase == Finger::Ended) continue;
    if (count < fingers.size()) fingers[count] = &finger;
    ++count;
  }
  if (count != fingers.size()) {
    running_ = false;
  } else if (running_) {
    Recognize(fingers);
  } else if (CanBegin(fingers)) {
    const Finger &a = *fingers[0], &b = *fingers[1];
    running_ = true;
    gesture_ = {.startPosition = (a.start + b.start) * .5f,
                .position = (a.position + b.position) * .5f,
                .gap = glm::distance(a.position, b.position)};
    lastPosition_ = gesture_.position;
  }
}

void MapControlRecognizer::Recognize(const Fingers& fingers) {
  constexpr float kLeastTwist = 1;  // least rotation per frame in degrees; less is a trembling hand
  const Finger &a = *fingers[0], &b = *fingers[1];
  MapControlGesture& g = gesture_;
  g.drag = {0, 0};
  g.pinch = g.twist = 0;

  g.position = (a.position + b.position) * .5f;
  if (!needsSameDirection || !AllMoving(a, b) || SameDirection(a, b)) {
    g.drag = g.position - std::exchange(lastPosition_, g.position);
  }

  if (AllMoving(a, b)) {
    const float gap = glm::distance(a.position, b.position);
    const float cosine = glm::dot(Normalise(a.position - a.previous), Normalise(b.position - b.previous));
    if (cosine < minDot) g.pinch = gap - g.gap;
    g.gap = gap;
  }
  const float twist = SignedAngle(a.previous - b.previous, a.position - b.position);
  if (std::abs(twist) > kLeastTwist) g.twist = twist;
  onMapControl.Raise(g);
}

}  // namespace ui
