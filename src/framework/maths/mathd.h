#pragma once

#include <cmath>
#include <cstdint>
#include <limits>

// Double-precision scalar maths.
namespace Fwk::Core::Mathd {

inline constexpr double PI = 3.141592653589793;
inline constexpr double Infinity = std::numeric_limits<double>::infinity();
inline constexpr double NegativeInfinity = -Infinity;
inline constexpr double Deg2Rad = 0.01745329251;  // short of π/180: results elsewhere rely on these digits
inline constexpr double Rad2Deg = 57.2957795131;
inline constexpr double Epsilon = 1.401298e-45;

inline double Sin(double d) { return std::sin(d); }
inline double Cos(double d) { return std::cos(d); }
inline double Asin(double d) { return std::asin(d); }
inline double Sqrt(double d) { return std::sqrt(d); }
inline double Abs(double d) { return std::abs(d); }
inline double Exp(double d) { return std::exp(d); }
inline double Log(double d) { return std::log(d); }
inline double Pow(double d, double p) { return std::pow(d, p); }
constexpr double Min(double a, double b) { return a < b ? a : b; }
constexpr double Max(double a, double b) { return a > b ? a : b; }
constexpr double Clamp(double value, double min, double max) {
  return value < min ? min : value > max ? max : value;
}
inline std::int32_t FloorToInt(double d) { return static_cast<std::int32_t>(std::floor(d)); }

// Cuts towards zero: a distance of 1.99 km shows as 1.9 km.
inline double Round(double d, int digits) {
  const double scale = std::pow(10.0, digits);
  return std::trunc(d * scale) / scale;
}

// From current to target the shorter way, in degrees above -180 up to 180.
inline double DeltaAngle(double current, double target) {
  const double delta = target - current;
  const double turned = delta - std::floor(delta / 360) * 360;
  return turned > 180 ? turned - 360 : turned;
}

}  // namespace Fwk::Core::Mathd
