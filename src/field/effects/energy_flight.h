#pragma once

#include <glm/vec3.hpp>
#include <random>

namespace field {

// The flight of something that the player earns: it bounces over the ground, shoots up and flies to its
// target.
class EnergyFlight {
 public:
  enum class Phase { Free, Upper, MoveToPlayer, Arrived };

  EnergyFlight() = default;
  EnergyFlight(const glm::vec3& position, std::minstd_rand& random);
  void Advance(float delta, const glm::vec3& target, std::minstd_rand& random);

  Phase phase() const { return phase_; }
  const glm::vec3& position() const { return position_; }
  void Shift(const glm::vec3& worldShift) { position_ += worldShift; }

 private:
  glm::vec3 position_{0}, velocity_{0};
  float time_ = 0;  // seconds left in the phase
  Phase phase_ = Phase::Free;
};

}  // namespace field
