#pragma once

#include <glm/vec3.hpp>
#include <span>
#include <vector>

namespace framework {

// A curve through nodes that can be walked at constant speed.
class ILine {
 public:
  virtual ~ILine() = default;
  virtual void RegisterNodes(std::span<const glm::vec3> nodes) = 0;
  // From the first node at 0 to the last at 1, with all nodes at equal steps.
  virtual glm::vec3 Evaluate(float rate) const = 0;
  // The point `speed` · `elapsedTime` along the curve; isEnd tells that this reaches its end.
  virtual glm::vec3 EvaluateNonuniform(bool& isEnd, float speed, float elapsedTime) const = 0;
  virtual float length() const = 0;
  // In how many steps the curve is measured.
  virtual int nonuniformAccuracy() const = 0;
  virtual void SetNonuniformAccuracy(int steps) = 0;
};

// Measures a curve that a derived class evaluates.
class BaseLine : public ILine {
 public:
  void RegisterNodes(std::span<const glm::vec3> nodes) override;
  glm::vec3 EvaluateNonuniform(bool& isEnd, float speed, float elapsedTime) const override;
  float length() const override { return m_Length; }
  int nonuniformAccuracy() const override { return m_NonuniformAccuracy; }
  void SetNonuniformAccuracy(int steps) override;

 protected:
  virtual void OnRegisterNodes(std::span<const glm::vec3> nodes) = 0;

 private:
  void Measure();
  float CalculateTFromLength(float length) const;

  float m_Length = 0;
  int m_NonuniformAccuracy = 20;
  // Along the curve, per step.
  std::vector<float> m_NodeDistances = std::vector<float>(m_NonuniformAccuracy + 1);
};

class CubicSpline : public BaseLine {
 public:
  glm::vec3 Evaluate(float rate) const override;

 protected:
  void OnRegisterNodes(std::span<const glm::vec3> nodes) override;

 private:
  std::vector<glm::vec3> m_As, m_Bs, m_Cs, m_Ds;  // a + bt + ct² + dt³ from each node to the next
};

}  // namespace framework
