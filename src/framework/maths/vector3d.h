/*
 * Vector arithmetic in double precision, part by part, with a cast to glm's floats.
 */
#pragma once

#include <cmath>
#include <glm/vec3.hpp>

namespace Fwk::Core {

// Three doubles: x east, y up, z north, as in the world of floats.
struct Vector3d {
  double x = 0, y = 0, z = 0;

  double sqrMagnitude() const { return x * x + y * y + z * z; }
  double magnitude() const { return std::sqrt(sqrMagnitude()); }

  // Explicit, because digits get lost: 1234567.89 becomes 1234567.875.
  constexpr explicit operator glm::vec3() const { return {x, y, z}; }
  // Compares exactly, so results that differ by rounding alone are unequal, such as 0.1 + 0.2 and
  // 0.3.
  constexpr bool operator==(const Vector3d&) const = default;
};

constexpr Vector3d operator+(const Vector3d& a, const Vector3d& b) {
  return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3d operator-(const Vector3d& a, const Vector3d& b) {
  return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3d operator*(const Vector3d& v, double d) { return {v.x * d, v.y * d, v.z * d}; }
constexpr Vector3d operator/(const Vector3d& v, double d) { return {v.x / d, v.y / d, v.z / d}; }

}  // namespace Fwk::Core
