/*
 * Arithmetic on integer pairs, part by part; all of it but the formatting can run at compile time.
 */
#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <string>

namespace Fwk::Core {

// A pair of whole numbers.
struct Point {
  std::int32_t x = 0, y = 0;

  constexpr bool operator==(const Point&) const = default;
  std::string ToString() const { return fmt::format("({},{})", x, y); }
};

constexpr Point operator+(const Point& p) { return p; }
// Neither part may be the lowest int32, whose negative doesn't fit.
constexpr Point operator-(const Point& p) { return {-p.x, -p.y}; }
constexpr Point operator+(const Point& a, const Point& b) { return {a.x + b.x, a.y + b.y}; }
constexpr Point operator-(const Point& a, const Point& b) { return {a.x - b.x, a.y - b.y}; }
constexpr Point operator*(const Point& p, std::int32_t n) { return {p.x * n, p.y * n}; }
constexpr Point operator*(std::int32_t n, const Point& p) { return p * n; }
// Rounds towards 0, so (-3, 3) / 2 is (-1, 1). A divisor of 0 is undefined.
constexpr Point operator/(const Point& p, std::int32_t n) { return {p.x / n, p.y / n}; }

}  // namespace Fwk::Core
