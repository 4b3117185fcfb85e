#pragma once

#include <glm/vec3.hpp>
#include <span>
#include <vector>

namespace framework {

// A curve through nodes that can be walked at constant speed.
class CubicSpline {
 public:
  explicit CubicSpline(std::span<const glm::vec3> nodes);

  // From the first node at 0 to the last at 1, with all nodes at equal steps.
  glm::vec3 Evaluate(float rate) const;
  // The point so far along the curve; its end for all that is farther.
  glm::vec3 EvaluateNonuniform(float distance) const;
  float length() const { return nodeDistances_.back(); }

 private:
  static constexpr int kSteps = 70;  // in which the curve is measured

  void FitTo(std::span<const glm::vec3> nodes);
  float CalculateTFromLength(float length) const;

  std::vector<glm::vec3> as_, bs_, cs_, ds_;  // a + bt + ct² + dt³ from each node to the next
  std::vector<float> nodeDistances_ = std::vector<float>(kSteps + 1);  // along the curve, per step
};

}  // namespace framework
