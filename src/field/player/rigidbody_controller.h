#pragma once

#include <optional>

#include "engine/scene/body.h"
#include "engine/scene/curve.h"

namespace field {

// Walks its object to a new place within a given time, starting and stopping softly, and turns it to where it
// goes. Works at the fixed steps.
class RigidbodyController : public engine::Component {
 public:
  void Move(const glm::vec3& position);
  void Move(const glm::vec3& position, float seconds);  // 0: there at once
  // Looks where it goes, and turns to the rotation on arrival.
  void Move(const glm::vec3& position, const glm::quat& rotation, float seconds);
  // Straight there, in this frame: for who is steered.
  void Lead(const glm::vec3& position);
  void SetIdealRotation(const glm::quat& rotation) { idealRotation_ = rotation; }
  void CalculateIdealRotation(const glm::vec3& lookAt);
  void SetPositionAndRotation(const glm::vec3& position, const glm::quat& rotation);  // ends a move
  void OnResetPosition(const glm::vec3& worldShift);

  bool isMoving() const { return moveSetting_.has_value(); }
  glm::vec3 position() const { return object().position(); }
  const glm::quat& idealRotation() const { return idealRotation_; }
  float speedKPH() const { return speed_; }

  void OnCreate() override;
  void OnDisable() override { moveSetting_.reset(); }
  void OnFixedUpdate() override;

 protected:
  // How briskly it walks, 0 to 1; at every step of a move.
  virtual void SetBriskness(float ratio) = 0;

 private:
  struct MoveSetting {
    float elapsedTime, finishTime;
    engine::Curve motionCurve;    // how briskly, over time
    engine::Curve positionCurve;  // share of the way, over time
    glm::vec3 startingPosition, movingDistance;
    glm::quat lastRotation;
  };
  void StepMove(float seconds);

  engine::Ref<engine::Body> rigidbody_;
  std::optional<MoveSetting> moveSetting_;  // while it moves
  glm::quat idealRotation_{1, 0, 0, 0};
  float speed_ = 0;
};

}  // namespace field
