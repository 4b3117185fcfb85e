#include "field/player/rigidbody_controller.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/maths.h"

namespace field {

using engine::Curve;

namespace {

constexpr float kShortest = .0001f;  // shortest duration of a move, in seconds
constexpr float kMoveSpeed = 5;      // units per second, for moves without a given time
constexpr float kTurning = 6;        // share of the remaining turn per second
constexpr glm::quat kNorth(1, 0, 0, 0);

// Returns a curve that rises from 0 to 1 at the start of a move, and falls to 0 before its end.
Curve MotionCurve(float seconds) {
  const float ramp = seconds > 8 ? 2 : seconds / 4;
  return Curve({{0, 0}, {ramp, 1}, {seconds - ramp, 1}, {seconds, 0}});
}

}  // namespace

void RigidbodyController::OnCreate() { rigidbody_ = object().GetOrAdd<engine::Body>(); }

void RigidbodyController::CalculateIdealRotation(const glm::vec3& lookAt) {
  const glm::vec3 way = lookAt - position();
  idealRotation_ = engine::LookRotation(engine::Normalise({way.x, 0, way.z}), kNorth);
}

void RigidbodyController::Move(const glm::vec3& target) {
  Move(target, glm::distance(target, position()) / kMoveSpeed);
}

void RigidbodyController::Move(const glm::vec3& target, float seconds) {
  CalculateIdealRotation(target);
  Move(target, idealRotation_, seconds);
}

void RigidbodyController::Move(const glm::vec3& target, const glm::quat& rotation, float seconds) {
  CalculateIdealRotation(target);
  seconds = std::max(seconds, kShortest);
  const glm::vec3 way = target - position();
  glm::vec3 velocity = isMoving() ? velocity_ : glm::vec3(0);
  // At a higher speed, it would go too far, and back again.
  const float most = 3 * glm::length(way) / seconds;
  if (const float speed = glm::length(velocity); speed > most) velocity *= most / speed;
  moveSetting_ = {
      0,        seconds, MotionCurve(seconds), Curve::EaseInOut(0, 0, seconds, 1), position(), way,
      velocity, rotation};
}

void RigidbodyController::Lead(const glm::vec3& target) {
  constexpr float kStands = .01f;  // smaller differences are only rounding
  moveSetting_.reset();
  const float way = glm::distance(target, position());
  if (way < kStands) return;
  CalculateIdealRotation(target);
  velocity_ = (target - position()) / engine::Engine::Current().clock().delta;
  SetBriskness(1);
  object().SetPosition(target);
}

void RigidbodyController::SetPositionAndRotation(const glm::vec3& position, const glm::quat& rotation) {
  moveSetting_.reset();
  idealRotation_ = rotation;
  rigidbody_->MovePosition(position);
  rigidbody_->MoveRotation(rotation);
}

void RigidbodyController::OnResetPosition(const glm::vec3& worldShift) {
  object().SetPosition(position() + worldShift);
  if (moveSetting_) moveSetting_->startingPosition += worldShift;
}

void RigidbodyController::OnFixedUpdate() {
  const float seconds = engine::Engine::Current().clock().fixedDelta;
  velocity_ = glm::vec3(0);
  if (moveSetting_) StepMove(seconds);
  const glm::quat rotation = object().rotation();
  if (rotation != idealRotation_)
    rigidbody_->MoveRotation(engine::Slerp(rotation, idealRotation_, kTurning * seconds));
}

void RigidbodyController::StepMove(float seconds) {
  MoveSetting& move = *moveSetting_;
  move.elapsedTime += seconds;
  SetBriskness(move.motionCurve(move.elapsedTime));
  const float left = 1 - std::min(move.elapsedTime / move.finishTime, 1.f);
  const glm::vec3 next = move.startingPosition + move.positionCurve(move.elapsedTime) * move.movingDistance +
                         move.startingVelocity * (move.elapsedTime * left * left);
  velocity_ = (next - position()) / seconds;
  rigidbody_->MovePosition(next);
  if (move.elapsedTime < move.finishTime) return;
  idealRotation_ = move.lastRotation;
  moveSetting_.reset();
}

}  // namespace field
