#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <span>

namespace engine {
class Camera;
}

namespace field {

// Measures how much of the ground that a camera sees is covered. Points are x and z in the world.
class SeenGround {
 public:
  explicit SeenGround(const engine::Camera& camera);

  // Adds a convex piece with up to four corners to the covered ground. Pieces must not overlap.
  void Cover(std::span<const glm::vec2> piece);
  bool isCovered() const { return missing_ <= tolerated_; }

 private:
  std::array<glm::vec2, 4> corners_{};
  glm::vec2 low_{0}, high_{0};
  float turn_ = 1;  // 1 or -1, the direction in which the corners go round
  float missing_ = 0, tolerated_ = 0;
};

}  // namespace field
