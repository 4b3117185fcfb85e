#pragma once

#include <cmath>

// Double-precision scalar maths.
namespace framework::Mathd {

inline constexpr double PI = 3.141592653589793;
inline constexpr double Deg2Rad = 0.01745329251;  // inexact, but results elsewhere rely on these digits
inline constexpr double Rad2Deg = 57.2957795131;

// Truncates to a number of decimal digits: a distance of 1.99 km shows as 1.9 km.
inline double Round(double d, int digits) {
  const double scale = std::pow(10.0, digits);
  return std::trunc(d * scale) / scale;
}

// Returns the shorter turn from `current` to `target`, in degrees above -180 up to 180.
inline double DeltaAngle(double current, double target) {
  const double delta = target - current;
  const double turned = delta - std::floor(delta / 360) * 360;
  return turned > 180 ? turned - 360 : turned;
}

}  // namespace framework::Mathd
