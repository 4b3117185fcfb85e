#pragma once

#include <algorithm>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace framework::Interpolate {

// Moves a value towards its target like a spring: every millisecond by `strength` per mille of the remaining
// distance, independent of the frame rate. `deltaTime` is in seconds; more than 1 second counts as 1. The
// first function returns the covered share of the distance, from 0 to 1.
float SpringLerp(float strength, float deltaTime);
float SpringLerp(float from, float to, float strength, float deltaTime);
glm::vec2 SpringLerp(const glm::vec2& from, const glm::vec2& to, float strength, float deltaTime);
glm::vec3 SpringLerp(const glm::vec3& from, const glm::vec3& to, float strength, float deltaTime);
glm::quat SpringLerp(const glm::quat& from, const glm::quat& to, float strength, float deltaTime);

// `t` below 0 gives `a`, above 1 `b`.
inline float Lerp(float a, float b, float t) { return a + (b - a) * std::clamp(t, 0.f, 1.f); }
inline glm::vec2 Lerp(const glm::vec2& a, const glm::vec2& b, const glm::vec2& t) {
  return {Lerp(a.x, b.x, t.x), Lerp(a.y, b.y, t.y)};
}
inline glm::vec3 Lerp(const glm::vec3& a, const glm::vec3& b, const glm::vec3& t) {
  return {Lerp(a.x, b.x, t.x), Lerp(a.y, b.y, t.y), Lerp(a.z, b.z, t.z)};
}

// Interpolate to a rotation given as angles in degrees: pitch x, yaw y, roll z. The first function turns
// `from` further, about its own right, up and forward axes in turn; the others end at the rotation `toEuler`.
glm::quat Lerp(const glm::quat& from, const glm::vec3& toEuler, float t);
glm::quat Lerp(const glm::vec3& fromEuler, const glm::vec3& toEuler, float t);
glm::quat Slerp(const glm::vec3& fromEuler, const glm::vec3& toEuler, float t);

}  // namespace framework::Interpolate
