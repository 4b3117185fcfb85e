#pragma once

#include <glm/vec3.hpp>
#include <span>
#include <vector>

namespace framework {

// A curve through nodes that can be walked at constant speed.
class CubicSpline {
 public:
  explicit CubicSpline(std::span<const glm::vec3> nodes);

  // Returns the point at `rate`, from 0 at the first node to 1 at the last. `rate` grows by the same amount
  // from each node to the next.
  glm::vec3 Evaluate(float rate) const;
  // Returns the point at a distance along the curve, or the curve's end if the distance exceeds its length.
  glm::vec3 EvaluateNonuniform(float distance) const;
  float length() const { return nodeDistances_.back(); }

 private:
  static constexpr int kSteps = 70;  // number of steps for measuring the curve

  void FitTo(std::span<const glm::vec3> nodes);
  float CalculateTFromLength(float length) const;

  std::vector<glm::vec3> as_, bs_, cs_, ds_;  // a + bt + ct² + dt³ from each node to the next
  std::vector<float> nodeDistances_ = std::vector<float>(kSteps + 1);  // length of the curve up to each step
};

}  // namespace framework
