#pragma once

#include <glm/vec3.hpp>
#include <random>

namespace field {

// The way of what the player earns: it bounces over the ground, shoots up and flies to its target.
class EnergyFlight {
 public:
  enum class Phase { Free, Upper, MoveToPlayer, Arrived };

  EnergyFlight() = default;
  EnergyFlight(const glm::vec3& position, std::minstd_rand& random);
  void Advance(float delta, const glm::vec3& target, std::minstd_rand& random);

  Phase phase() const { return m_Phase; }
  const glm::vec3& position() const { return m_Position; }
  void Shift(const glm::vec3& worldShift) { m_Position += worldShift; }

 private:
  glm::vec3 m_Position{0}, m_Velocity{0};
  float m_Time = 0;  // left in its phase
  Phase m_Phase = Phase::Free;
};

}  // namespace field
