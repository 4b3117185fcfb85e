#pragma once

#include <cmath>
#include <glm/vec2.hpp>
#include <string>

namespace Fwk::Core {

// A pair of doubles, for the pixels of the whole map: a float would be off by metres.
struct Vector2d {
  double x = 0, y = 0;

  double sqrMagnitude() const { return x * x + y * y; }
  double magnitude() const { return std::sqrt(sqrMagnitude()); }

  // "( 35.6812360000000000, 139.7671250000000000 )", with the decimal separator of the current locale. Digits
  // beyond the 15th are zeros.
  std::string ToString(int decimals = 16) const;

  constexpr explicit operator glm::vec2() const { return {x, y}; }
  constexpr bool operator==(const Vector2d&) const = default;

  static constexpr Vector2d Min(const Vector2d& a, const Vector2d& b) {
    return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y};
  }
  static constexpr Vector2d Max(const Vector2d& a, const Vector2d& b) {
    return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y};
  }
};

constexpr Vector2d operator+(const Vector2d& a, const Vector2d& b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2d operator-(const Vector2d& a, const Vector2d& b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2d operator*(const Vector2d& v, double d) { return {v.x * d, v.y * d}; }
constexpr Vector2d operator/(const Vector2d& v, double d) { return {v.x / d, v.y / d}; }

}  // namespace Fwk::Core
