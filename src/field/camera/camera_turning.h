#pragma once

#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <optional>

#include "engine/scene/event.h"
#include "field/camera/transform_parameter.h"

namespace field {

class CameraController;

// From which side the camera looks: pitch and yaw, in degrees, and how high above the ground the point is
// that it looks at. Part of the camera rig.
class CameraTurning {
 public:
  explicit CameraTurning(CameraController& rig) : rig_(rig) {}

  glm::vec2 GetPivotAngle() const { return pose_.angle; }
  void SetPivotAngle(const glm::vec2& angle) {
    pose_.idealAngle = angle;
    nearPitch_.reset();
  }
  void ResetRotation();  // north up, the shorter way
  // Called at once and with every change, as long as the owner lives.
  using RotationChanged = std::function<void(const glm::vec2& angle)>;
  template <class Owner>
  void AddListenerOfRotation(Owner& owner, RotationChanged call) {
    call(GetPivotAngle());
    onRotationChanged_.Add(owner, std::move(call));
  }

  // The yaw follows the compass, or in follow-up mode the node that the target was given for it.
  bool compassAndGyroMode() const { return compassAndGyroMode_; }
  void SetCompassAndGyroMode(bool on) { compassAndGyroMode_ = on; }
  void SetViewRotation(const glm::quat& rotation) { followUpRotation_ = rotation; }
  void SetFollowUpMode(bool on) { followUpMode_ = on; }
  bool compassTurns() const;

  // -- For the rig
  void Begin(const engine::Object& pivot) { pose_ = TransformParameter(pivot); }
  void Update(float delta);

 private:
  void UpdateHeight(float farness, float delta);
  void UpdateNorth();
  AngleLimits UpdateLimits(float farness);
  void FollowFingers(const AngleLimits& pitch);

  CameraController& rig_;
  TransformParameter pose_;
  glm::quat followUpRotation_{1, 0, 0, 0};
  engine::Event<const glm::vec2&> onRotationChanged_;
  bool changeAngle_ = false;        // the near view has just been left
  std::optional<float> nearPitch_;  // with which it was
  bool isFromAfar_ = false;
  std::optional<float> streetYaw_;  // while north is up instead, until the player turns the map
  float smooth_ = 0;
  bool compassAndGyroMode_ = false, followUpMode_ = false;
  float amountMin_ = 0, amountMax_ = 0;
};

}  // namespace field
