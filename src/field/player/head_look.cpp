#include "field/player/head_look.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/scene/maths.h"

namespace field {

using glm::quat;
using glm::vec3;

namespace {

constexpr float kThreshold = 30;  // degrees to the side up to which the head doesn't turn
constexpr float kBending = .7f, kMaxDifference = 30, kMaxBending = 70;
constexpr quat kNone{1, 0, 0, 0};
constexpr float kResponsiveness = 4, kUpResponsiveness = 5;  // share of the remaining turn per second

vec3 Flattened(const vec3& v, const vec3& axis) {
  return v - axis * glm::dot(v, axis) / glm::dot(axis, axis);
}

float AngleAroundAxis(const vec3& from, const vec3& to, const vec3& axis) {
  const vec3 a = Flattened(from, axis), b = Flattened(to, axis);
  const vec3 turn = glm::cross(a, b);
  const float angle = glm::degrees(std::atan2(glm::length(turn), glm::dot(a, b)));
  return glm::dot(axis, turn) < 0 ? -angle : angle;
}

float Bend(float angle) {
  const float beyond = std::max(0.f, std::abs(angle) - kThreshold);
  const float bend = std::max(beyond * kBending, std::abs(angle) - kMaxDifference);
  return std::copysign(std::clamp(bend, 0.f, kMaxBending), angle);
}

vec3 Upright(const vec3& look, const vec3& up) { return engine::Normalise(Flattened(up, look)); }

quat Around(float degrees, const vec3& axis) {
  return glm::angleAxis(glm::radians(degrees), engine::Normalise(axis));
}

}  // namespace

HeadLook::HeadLook(const engine::Object& root, engine::Object& neck, engine::Object& head)
    : neck_(neck), head_(head) {
  const quat rest = glm::inverse(neck.parent()->rotation()) * root.rotation();
  referenceLookDirection_ = rest * vec3(0, 0, 1);
  referenceUpDirection_ = upDirection_ = rest * vec3(0, 1, 0);
  for (const engine::Object* node = &head; node != &neck; node = node->parent()) ++chainLength_;
}

void HeadLook::Update(const vec3& target, float seconds) {
  if (!neck_ || !head_) return;
  const quat parent = neck_->parent()->rotation();
  const vec3 goal = glm::inverse(parent) * engine::Normalise(target - head_->position());
  const vec3 &look = referenceLookDirection_, &up = referenceUpDirection_;
  const float ahead = AngleAroundAxis(look, goal, up);
  const float above = AngleAroundAxis(Flattened(goal, up), goal, glm::cross(up, goal));
  turn_ = engine::Lerp(turn_, Bend(ahead), kResponsiveness * seconds);
  nod_ = engine::Lerp(nod_, Bend(above), kResponsiveness * seconds);

  const vec3 looks = Around(turn_, up) * Around(nod_, glm::cross(up, look)) * look;
  upDirection_ =
      Upright(looks, glm::mix(upDirection_, Upright(looks, up), std::min(1.f, kUpResponsiveness * seconds)));
  const quat turned = engine::LookRotation(parent * looks, kNone, parent * upDirection_);
  const quat rest = engine::LookRotation(parent * look, kNone, parent * up);
  const quat part = engine::Slerp(kNone, turned * glm::inverse(rest), 1.f / chainLength_);
  engine::Object* node = head_.get();
  for (int i = 0; i < chainLength_; ++i, node = node->parent()) node->SetRotation(part * node->rotation());
}

}  // namespace field
