#pragma once

#include <algorithm>
#include <cmath>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <limits>

// Comparisons of single-precision values. Their tolerance is so tiny that it matters only for values next to
// 0.
namespace framework::VectorExtensions {

inline bool Compare(float a, float b) {
  constexpr float step = std::numeric_limits<float>::denorm_min();
  return std::abs(a - b) <= std::max({1.f, std::abs(a), std::abs(b)}) * step;
}
inline bool IsZero(float a) { return Compare(a, 0); }

template <int N>
bool EqualsField(const glm::vec<N, float>& self, const glm::vec<N, float>& other) {
  for (int i = 0; i < N; ++i) {
    if (!Compare(self[i], other[i])) return false;
  }
  return true;
}
template <int N>
bool IsZero(const glm::vec<N, float>& self) {
  return EqualsField(self, glm::vec<N, float>(0));
}

}  // namespace framework::VectorExtensions
