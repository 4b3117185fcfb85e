#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <span>

namespace engine {
class Camera;
}

namespace field {

// The part of the ground that a camera sees, and how much of it is covered by what lies there. Points are x
// and z.
class SeenGround {
 public:
  explicit SeenGround(const engine::Camera& camera);

  // A convex piece with up to four corners. None may lie over another one.
  void Cover(std::span<const glm::vec2> piece);
  bool isCovered() const { return missing_ <= tolerated_; }

 private:
  std::array<glm::vec2, 4> corners_{};
  glm::vec2 low_{0}, high_{0};
  float turn_ = 1;  // which way round the corners go
  float missing_ = 0, tolerated_ = 0;
};

}  // namespace field
