#pragma once

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

// The exact rules of single-precision maths that game code leans on. World: x east, y up, z north,
// left-handed; a positive yaw turns north to east, a positive pitch looks down.
namespace engine {

template <class T>
T Lerp(const T& a, const T& b, float t) {  // held to the ends
  return a + (b - a) * std::clamp(t, 0.f, 1.f);
}
glm::quat Slerp(const glm::quat& a, const glm::quat& b, float t);  // held to the ends, the shorter way
float DeltaAngle(float from, float to);                            // degrees, above -180 up to 180

// Zero stays zero.
glm::vec3 Normalise(const glm::vec3& v);

// Degrees: pitch x, yaw y, roll z, turned roll first and yaw last.
glm::quat FromEuler(const glm::vec3& degrees);
glm::vec3 ToEuler(const glm::quat& rotation);  // each from 0 up to 360

// Looks along a direction; keeps `current` where there is none.
glm::quat LookRotation(const glm::vec3& direction, const glm::quat& current = {1, 0, 0, 0},
                       const glm::vec3& up = {0, 1, 0});

float RoundHalfEven(float value);

// Critically damped: reaches the target in about smoothTime without passing it.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float maxSpeed = INFINITY);

}  // namespace engine
