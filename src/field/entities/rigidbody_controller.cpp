#include "field/entities/rigidbody_controller.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/scene/maths.h"

namespace field {

using engine::Curve;

namespace {

constexpr float kShortest = .0001f;  // seconds
constexpr glm::quat kNorth(1, 0, 0, 0);

// Up to a brisk walk, and down again before the end.
Curve MotionCurve(float seconds) {
  const float ramp = seconds > 8 ? 2 : seconds / 4;
  return Curve({{0, 0}, {ramp, 1}, {seconds - ramp, 1}, {seconds, 0}});
}

}  // namespace

void RigidbodyController::OnCreate() { m_Rigidbody = object().GetOrAdd<engine::Body>(); }

void RigidbodyController::CalculateIdealRotation(const glm::vec3& lookAt) {
  const glm::vec3 way = lookAt - position();
  m_IdealRotation = engine::LookRotation(engine::Normalise({way.x, 0, way.z}), kNorth);
}

void RigidbodyController::Move(const glm::vec3& target) {
  Move(target, glm::distance(target, position()) / m_MoveSpeed);
}

void RigidbodyController::Move(const glm::vec3& target, float seconds) {
  CalculateIdealRotation(target);
  Move(target, m_IdealRotation, seconds);
}

void RigidbodyController::Move(const glm::vec3& target, const glm::quat& rotation, float seconds) {
  CalculateIdealRotation(target);
  seconds = std::max(seconds, kShortest);
  m_MoveSetting = {0,
                   seconds,
                   MotionCurve(seconds),
                   Curve::EaseInOut(0, 0, seconds, 1),
                   position(),
                   target - position(),
                   rotation};
}

void RigidbodyController::Lead(const glm::vec3& target) {
  constexpr float kStands = .01f;  // what rounding may move it by
  m_MoveSetting.reset();
  const float way = glm::distance(target, position());
  if (way < kStands) return;
  CalculateIdealRotation(target);
  m_Speed = way / engine::Engine::Current().clock().delta * 3.6f;
  SetFloatForSpeed(1);
  object().SetPosition(target);
}

void RigidbodyController::SetPositionAndRotation(const glm::vec3& position, const glm::quat& rotation) {
  m_MoveSetting.reset();
  m_IdealRotation = rotation;
  m_Rigidbody->MovePosition(position);
  m_Rigidbody->MoveRotation(rotation);
}

void RigidbodyController::OnResetPosition(const glm::vec3& worldShift) {
  object().SetPosition(position() + worldShift);
  if (m_MoveSetting) m_MoveSetting->startingPosition += worldShift;
}

void RigidbodyController::OnFixedUpdate() {
  const float seconds = engine::Engine::Current().clock().fixedDelta;
  m_Speed = 0;
  if (m_MoveSetting) StepMove(seconds);
  const glm::quat rotation = object().rotation();
  if (rotation != m_IdealRotation)
    m_Rigidbody->MoveRotation(engine::Slerp(rotation, m_IdealRotation, m_RotationMultiplier * seconds));
}

void RigidbodyController::StepMove(float seconds) {
  MoveSetting& move = *m_MoveSetting;
  move.elapsedTime += seconds;
  SetFloatForSpeed(move.motionCurve(move.elapsedTime));
  const glm::vec3 next = move.startingPosition + move.positionCurve(move.elapsedTime) * move.movingDistance;
  m_Speed = glm::distance(next, position()) / seconds * 3.6f;
  m_Rigidbody->MovePosition(next);
  if (move.elapsedTime < move.finishTime) return;
  m_IdealRotation = move.lastRotation;
  m_MoveSetting.reset();
}

}  // namespace field
