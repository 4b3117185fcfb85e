#pragma once

#include <algorithm>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace framework::Interpolate {

// A spring that pulls by strength ‰ of the way every millisecond, whatever the frame rate; after a second at
// the latest it has done its work. The first form is how far it gets, from 0 to 1.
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

// Rotations by angles in degrees: pitch x, yaw y, roll z. The first turns `from` further, about its own
// right, up and forward axes in turn; the others end at the rotation `toEuler`.
glm::quat Lerp(const glm::quat& from, const glm::vec3& toEuler, float t);
glm::quat Lerp(const glm::vec3& fromEuler, const glm::vec3& toEuler, float t);
glm::quat Slerp(const glm::vec3& fromEuler, const glm::vec3& toEuler, float t);

}  // namespace framework::Interpolate
