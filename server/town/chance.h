#pragma once

#include <cmath>
#include <cstdint>

namespace town {

// Hashes the coordinates of a place into a number that looks random but is always the same.
constexpr uint64_t Mix(int64_t a, int64_t b, uint64_t salt) {
  uint64_t z =
      uint64_t(a) * 0x9e3779b97f4a7c15u + uint64_t(b) * 0xc2b2ae3d27d4eb4fu + salt * 0x165667b19e3779f9u;
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9u;
  z = (z ^ (z >> 27)) * 0x94d049bb133111ebu;
  return z ^ (z >> 31);
}

// Converts a random draw to a number from 0 to below 1.
constexpr double ShareOf(uint64_t draw) { return double(draw >> 11) * 0x1p-53; }

// A repeatable sequence of random numbers for a place.
class Chance {
 public:
  Chance(int64_t a, int64_t b, uint64_t salt) : state_(Mix(a, b, salt)) {}

  double Next() {  // 0 <= result < 1
    state_ = Mix(int64_t(state_), 0, 1);
    return ShareOf(state_);
  }
  double Between(double low, double high) { return low + (high - low) * Next(); }
  int Below(int count) { return int(Next() * count); }

 private:
  uint64_t state_;
};

// Returns smooth noise from -1 to 1, with an independent value at each pair of whole coordinates.
inline double Waves(double x, double y, uint64_t salt) {
  const double left = std::floor(x), bottom = std::floor(y);
  const auto at = [&](int dx, int dy) {
    return 2 * ShareOf(Mix(int64_t(left) + dx, int64_t(bottom) + dy, salt)) - 1;
  };
  const auto ease = [](double t) { return t * t * (3 - 2 * t); };
  const double u = ease(x - left), v = ease(y - bottom);
  const double low = at(0, 0) + (at(1, 0) - at(0, 0)) * u;
  const double high = at(0, 1) + (at(1, 1) - at(0, 1)) * u;
  return low + (high - low) * v;
}

}  // namespace town
