#pragma once

#include <cmath>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>

namespace engine {
class Object;
}

namespace field {

struct AngleLimits {
  float min = -INFINITY, max = INFINITY;
};

// The position and angles of one node of a camera rig, and the values that they ease towards. Angles are
// pitch and yaw.
struct TransformParameter {
  glm::vec3 idealAmount{0}, amount{0};
  glm::vec2 idealAngle{0}, angle{0};

  TransformParameter() = default;
  TransformParameter(const glm::vec3& amount, const glm::vec2& angle)
      : TransformParameter(amount, amount, angle, angle) {}
  TransformParameter(const glm::vec3& idealAmount, const glm::vec3& amount, const glm::vec2& idealAngle,
                     const glm::vec2& angle)
      : idealAmount(idealAmount), amount(amount), idealAngle(idealAngle), angle(angle) {}
  // Starts with the node's current pose.
  explicit TransformParameter(const engine::Object& node);

  // Move by a share of the remaining way; angles turn the shorter way. Return whether anything has changed.
  bool EaseAmount(float share);
  bool EaseAngle(float share, const AngleLimits& pitch = {});
};

}  // namespace field
