#include "framework/maths/interpolate.h"

#include <cmath>

namespace framework::Interpolate {
namespace {

const glm::vec3 kRight(1, 0, 0), kUp(0, 1, 0), kForward(0, 0, 1);

glm::quat Turn(float degrees, const glm::vec3& axis) { return glm::angleAxis(glm::radians(degrees), axis); }

glm::quat FromEuler(const glm::vec3& degrees) {
  return Turn(degrees.y, kUp) * Turn(degrees.x, kRight) * Turn(degrees.z, kForward);
}

// Interpolates vectors so that the direction turns at constant speed while the length changes linearly.
glm::vec3 SlerpVector(const glm::vec3& from, const glm::vec3& to, float t) {
  const float a = glm::length(from), b = glm::length(to);
  const float angle = a * b > 0 ? std::acos(std::clamp(glm::dot(from, to) / (a * b), -1.f, 1.f)) : 0;
  if (std::sin(angle) < 1e-5f) return glm::mix(from, to, t);
  const glm::vec3 direction =
      (from / a * std::sin((1 - t) * angle) + to / b * std::sin(t * angle)) / std::sin(angle);
  return direction * glm::mix(a, b, t);
}

}  // namespace

float SpringLerp(float strength, float deltaTime) { return SpringLerp(0.f, 1.f, strength, deltaTime); }

float SpringLerp(float from, float to, float strength, float deltaTime) {
  const int steps = static_cast<int>(std::nearbyint(std::min(deltaTime, 1.f) * 1000));
  for (int i = 0; i < steps; ++i) from = Lerp(from, to, strength * 0.001f);
  return from;
}

glm::vec2 SpringLerp(const glm::vec2& from, const glm::vec2& to, float strength, float deltaTime) {
  return glm::mix(from, to, SpringLerp(strength, deltaTime));
}

glm::vec3 SpringLerp(const glm::vec3& from, const glm::vec3& to, float strength, float deltaTime) {
  return glm::mix(from, to, SpringLerp(strength, deltaTime));
}

glm::quat SpringLerp(const glm::quat& from, const glm::quat& to, float strength, float deltaTime) {
  return glm::slerp(from, to, SpringLerp(strength, deltaTime));
}

glm::quat Lerp(const glm::quat& from, const glm::vec3& toEuler, float t) {
  return from * Turn(toEuler.x * t, kRight) * Turn(toEuler.y * t, kUp) * Turn(toEuler.z * t, kForward);
}

glm::quat Lerp(const glm::vec3& fromEuler, const glm::vec3& toEuler, float t) {
  return FromEuler(Lerp(fromEuler, toEuler, glm::vec3(t)));
}

glm::quat Slerp(const glm::vec3& fromEuler, const glm::vec3& toEuler, float t) {
  return FromEuler(SlerpVector(fromEuler, toEuler, std::clamp(t, 0.f, 1.f)));
}

}  // namespace framework::Interpolate
