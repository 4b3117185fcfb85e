#pragma once

#include <glm/geometric.hpp>
#include <optional>

#include "engine/scene/body.h"
#include "engine/scene/curve.h"

namespace field {

// Moves its object to a new place within a given time, with a soft start and stop, and turns it in the
// direction of the move. A move that replaces another one goes on at its speed. Runs in the fixed steps.
class RigidbodyController : public engine::Component {
 public:
  void Move(const glm::vec3& position);
  void Move(const glm::vec3& position, float seconds);  // 0 seconds: immediately
  // Looks in the direction of the move, and turns to `rotation` on arrival.
  void Move(const glm::vec3& position, const glm::quat& rotation, float seconds);
  // Moves straight to a position in this frame, for a character that is steered.
  void Lead(const glm::vec3& position);
  void SetIdealRotation(const glm::quat& rotation) { idealRotation_ = rotation; }
  void CalculateIdealRotation(const glm::vec3& lookAt);
  void SetPositionAndRotation(const glm::vec3& position, const glm::quat& rotation);  // ends any running move
  void OnResetPosition(const glm::vec3& worldShift);

  bool isMoving() const { return moveSetting_.has_value(); }
  glm::vec3 position() const { return object().position(); }
  const glm::quat& idealRotation() const { return idealRotation_; }
  float speedKPH() const { return glm::length(velocity_) * 3.6f; }

  void OnCreate() override;
  void OnDisable() override { moveSetting_.reset(); }
  void OnFixedUpdate() override;

 protected:
  // Called at every step of a move. `ratio` rises from 0 to 1 at its start, and falls to 0 before its end.
  virtual void SetBriskness(float ratio) = 0;

 private:
  struct MoveSetting {
    float elapsedTime, finishTime;
    engine::Curve motionCurve;    // the value for SetBriskness, over time
    engine::Curve positionCurve;  // share of the way, over time
    glm::vec3 startingPosition, movingDistance;
    glm::vec3 startingVelocity;  // metres per second
    glm::quat lastRotation;
  };
  void StepMove(float seconds);

  engine::Ref<engine::Body> rigidbody_;
  std::optional<MoveSetting> moveSetting_;  // set while the object moves
  glm::quat idealRotation_{1, 0, 0, 0};
  glm::vec3 velocity_{0};  // metres per second
};

}  // namespace field
