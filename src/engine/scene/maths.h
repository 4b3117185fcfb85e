#pragma once

#include <algorithm>
#include <cmath>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec3.hpp>

// Single-precision maths with the exact rules that game code relies on. The world is left-handed, with x
// east, y up and z north. A positive yaw turns north to east, a positive pitch looks down.
namespace engine {

template <class T>
T Lerp(const T& a, const T& b, float t) {  // t is clamped to 0..1
  return a + (b - a) * std::clamp(t, 0.f, 1.f);
}
glm::quat Slerp(const glm::quat& a, const glm::quat& b, float t);  // t is clamped; takes the shorter way
float DeltaAngle(float from, float to);                            // degrees, above -180 up to 180

// Returns a vector of length 1 in the same direction. Zero stays zero.
glm::vec3 Normalise(const glm::vec3& v);

// Converts angles in degrees: pitch x, yaw y, roll z. The roll is applied first and the yaw last.
glm::quat FromEuler(const glm::vec3& degrees);
glm::vec3 ToEuler(const glm::quat& rotation);  // degrees, each from 0 up to 360

// Returns the rotation that looks along a direction, or `current` if the direction is zero.
glm::quat LookRotation(const glm::vec3& direction, const glm::quat& current = {1, 0, 0, 0},
                       const glm::vec3& up = {0, 1, 0});

float RoundHalfEven(float value);

// Moves a value to a target in about smoothTime without passing it, like a critically damped spring.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float delta,
                 float maxSpeed = INFINITY);

}  // namespace engine
