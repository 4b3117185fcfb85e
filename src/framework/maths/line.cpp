/*
 * Fits one cubic per gap between nodes, then measures the curve as a chain of short chords. The
 * constructor must fit before it measures, because the table of distances is built from Evaluate.
 * Walking by distance looks the distance up in that table, turns it into a rate and evaluates the
 * cubics there.
 */
#include "framework/maths/line.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

#include "framework/maths/interpolate.h"

namespace framework {
namespace {

// Returns the step of the curve that contains the target distance, or sometimes the step after it.
int BinarySearch(const std::vector<float>& distances, float target) {
  int low = 0, high = static_cast<int>(distances.size()) - 1, middle = 0;
  while (low < high) {
    middle = low + (high - low) / 2;
    if (target > distances[middle]) {
      low = middle + 1;
    } else {
      high = middle;
    }
  }
  // The middle is always below high, so the result is at most size - 2 and the caller may read the
  // entry after it.
  return middle;
}

}  // namespace

CubicSpline::CubicSpline(std::span<const glm::vec3> nodes) {
  FitTo(nodes);
  glm::vec3 previous = Evaluate(0);
  for (int i = 1; i <= kSteps; ++i) {
    const glm::vec3 point = Evaluate(1.f / kSteps * i);
    nodeDistances_[i] = nodeDistances_[i - 1] + glm::length(point - previous);
    previous = point;
  }
}

glm::vec3 CubicSpline::EvaluateNonuniform(float distance) const {
  return Evaluate(CalculateTFromLength(distance));
}

float CubicSpline::CalculateTFromLength(float length) const {
  if (length <= 0) return 0;
  // These two exits also cover a curve of length 0, which has no step to divide by.
  if (length >= this->length()) return 1;
  const std::vector<float>& distances = nodeDistances_;
  const int i = BinarySearch(distances, length);
  // Negative when the search gave the step after the right one; the sum at the end then lands
  // before i, as it should.
  const float local = length - distances[i];
  // Blends the length of the step with that of its neighbour, which softens the change of speed.
  float step = distances[i + 1] - distances[i];
  if (i > 0 && local < 0.5f) {
    step = Interpolate::Lerp(distances[i] - distances[i - 1], step, 2 * local);
  } else if (local > 0.5f && i < kSteps - 1) {
    step = Interpolate::Lerp(step, distances[i + 2] - distances[i + 1], 2 * local);
  }
  return (local / step + i) / kSteps;
}

void CubicSpline::FitTo(std::span<const glm::vec3> nodes) {
  const int n = static_cast<int>(nodes.size());
  auto &a = as_, &b = bs_, &c = cs_, &d = ds_;
  a.assign(nodes.begin(), nodes.end());
  for (auto* terms : {&b, &c, &d}) terms->assign(n, glm::vec3(0));

  for (int i = 1; i < n - 1; ++i) c[i] = 3.f * (a[i - 1] - 2.f * a[i] + a[i + 1]);
  std::vector<float> w(n);
  // Eliminates downwards through c[i-1] + 4c[i] + c[i+1] = the right side set above. As w stays
  // below 0.27, q can't come near 0.
  for (int i = 1; i < n; ++i) {
    const float q = 4 - w[i - 1];
    c[i] = (c[i] - c[i - 1]) / q;
    w[i] = 1 / q;
  }
  // Runs backwards, since each c needs the finished one after it.
  for (int i = n - 2; i > 0; --i) c[i] -= c[i + 1] * w[i];
  for (int i = 0; i < n - 1; ++i) {
    d[i] = (c[i + 1] - c[i]) / 3.f;
    b[i] = a[i + 1] - a[i] - c[i] - d[i];
  }
}

glm::vec3 CubicSpline::Evaluate(float rate) const {
  if (as_.empty()) return glm::vec3(0);
  const float place = std::clamp(rate, 0.f, 1.f) * static_cast<float>(as_.size() - 1);
  // With 3 nodes, a rate of 0.75 gives place 1.5, so i = 1 and t = 0.5. A rate of 1 gives the last
  // node with t = 0.
  const std::size_t i = std::min(static_cast<std::size_t>(place), as_.size() - 1);
  const float t = place - static_cast<float>(i);
  return as_[i] + (bs_[i] + (cs_[i] + ds_[i] * t) * t) * t;
}

}  // namespace framework
