/*
 * Converts game angles in degrees to quaternions and back, and blends and eases values. FromEuler
 * and ToEuler share one order of axes, so a change to one needs the matching change in the other.
 * The functions keep no state: SmoothDamp's velocity lives with the caller, who passes the same
 * variable on each call.
 */
#include "engine/scene/maths.h"

#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

namespace engine {

namespace {

float Turn(float degrees) {  // brings an angle into the range from 0 up to 360
  const float turned = std::fmod(degrees, 360.f);
  return turned < 0 ? turned + 360.f : turned;
}

}  // namespace

glm::quat Slerp(const glm::quat& a, const glm::quat& b, float t) {
  return glm::slerp(a, b, std::clamp(t, 0.f, 1.f));
}

float DeltaAngle(float from, float to) {
  // From 350 to 10 the difference is -340, which Turn makes 20; from 10 to 350 it is 340, which
  // becomes -20.
  const float delta = Turn(to - from);
  return delta > 180 ? delta - 360 : delta;
}

glm::vec3 Normalise(const glm::vec3& v) {
  const float length = glm::length(v);
  return length > 1e-5f ? v / length : glm::vec3(0);
}

glm::quat FromEuler(const glm::vec3& degrees) {
  const glm::vec3 r = glm::radians(degrees);
  return glm::angleAxis(r.y, glm::vec3(0, 1, 0)) * glm::angleAxis(r.x, glm::vec3(1, 0, 0)) *
         glm::angleAxis(r.z, glm::vec3(0, 0, 1));
}

glm::vec3 ToEuler(const glm::quat& rotation) {
  const glm::mat3 m = glm::mat3_cast(rotation);
  // Rounding can push the sine just past 1, for which asin would give NaN.
  const float sinPitch = std::clamp(-m[2][1], -1.f, 1.f);
  const float pitch = std::asin(sinPitch);
  float yaw, roll;
  if (std::abs(sinPitch) < .99999f) {
    yaw = std::atan2(m[2][0], m[2][2]);
    roll = std::atan2(m[0][1], m[1][1]);
  } else {  // straight up or down: yaw and roll have the same axis, so the yaw gets both
    // Pitch 90, yaw 50 and roll 20 come back as yaw 30 and roll 0.
    yaw = std::atan2(-m[0][2], m[0][0]);
    roll = 0;
  }
  const glm::vec3 degrees = glm::degrees(glm::vec3(pitch, yaw, roll));
  return {Turn(degrees.x), Turn(degrees.y), Turn(degrees.z)};
}

glm::quat LookRotation(const glm::vec3& direction, const glm::quat& current, const glm::vec3& up) {
  const glm::vec3 forward = Normalise(direction);
  if (forward == glm::vec3(0)) return current;
  glm::vec3 right = Normalise(glm::cross(up, forward));
  // A vertical direction is parallel to the default up, so the cross product vanishes. The
  // substitute axis gives +x as right, both for up and for down.
  if (right == glm::vec3(0)) right = Normalise(glm::cross(glm::vec3(0, 0, forward.y > 0 ? -1 : 1), forward));
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

float RoundHalfEven(float value) { return std::nearbyint(value); }

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float maxSpeed) {
  if (delta <= 0) return current;
  smoothTime = std::max(smoothTime, .0001f);
  const float omega = 2 / smoothTime;
  const float x = omega * delta;
  const float decay = 1 / (1 + x + .48f * x * x + .235f * x * x * x);  // close to exp(-x)
  // A far target is replaced by a nearer goal: with maxSpeed 4 and smoothTime 1, a move from 0 to
  // 10 aims at 4.
  const float furthest = maxSpeed * smoothTime;
  const float change = std::clamp(current - target, -furthest, furthest);
  const float goal = current - change;
  const float pull = (velocity + omega * change) * delta;
  velocity = (velocity - omega * pull) * decay;
  const float next = goal + (change + pull) * decay;
  if ((target > current) == (next > target)) {  // doesn't go past the target
    velocity = 0;
    return target;
  }
  return next;
}

}  // namespace engine
