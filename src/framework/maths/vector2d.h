#pragma once

#include <cmath>
#include <glm/vec2.hpp>

namespace framework {

// A pair of doubles, for pixel coordinates on the map of the whole country, where a float would be off by
// metres.
struct Vector2d {
  double x = 0, y = 0;

  double sqrMagnitude() const { return x * x + y * y; }
  double magnitude() const { return std::sqrt(sqrMagnitude()); }

  constexpr explicit operator glm::vec2() const { return {x, y}; }
  constexpr bool operator==(const Vector2d&) const = default;
};

constexpr Vector2d operator+(const Vector2d& a, const Vector2d& b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2d operator-(const Vector2d& a, const Vector2d& b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2d operator*(const Vector2d& v, double d) { return {v.x * d, v.y * d}; }
constexpr Vector2d operator/(const Vector2d& v, double d) { return {v.x / d, v.y / d}; }

}  // namespace framework
