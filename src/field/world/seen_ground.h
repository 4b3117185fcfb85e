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
  bool isCovered() const { return m_Missing <= m_Tolerated; }

 private:
  std::array<glm::vec2, 4> m_Corners{};
  glm::vec2 m_Low{0}, m_High{0};
  float m_Turn = 1;  // which way round the corners go
  float m_Missing = 0, m_Tolerated = 0;
};

}  // namespace field
