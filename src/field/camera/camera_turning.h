#pragma once

#include <functional>
#include <glm/gtc/quaternion.hpp>
#include <glm/vec2.hpp>
#include <optional>

#include "engine/scene/event.h"
#include "field/camera/transform_parameter.h"

namespace field {

class CameraController;

// Controls the direction in which the camera looks, as pitch and yaw in degrees, and the height of the point
// that it looks at. Part of the camera rig.
class CameraTurning {
 public:
  explicit CameraTurning(CameraController& rig) : rig_(rig) {}

  glm::vec2 GetPivotAngle() const { return pose_.angle; }
  // Outside the near view, the pitch only counts on returning to it.
  void SetPivotAngle(const glm::vec2& angle) {
    (nearPitch_ ? *nearPitch_ : pose_.idealAngle.x) = angle.x;
    pose_.idealAngle.y = angle.y;
  }
  void ResetRotation();  // turns north up, by the shorter way
  // Adds a listener, which is called immediately and after every change, as long as its owner lives.
  using RotationChanged = std::function<void(const glm::vec2& angle)>;
  template <class Owner>
  void AddListenerOfRotation(Owner& owner, RotationChanged call) {
    call(GetPivotAngle());
    onRotationChanged_.Add(owner, std::move(call));
  }

  // Whether the yaw follows the compass or, in follow-up mode, the object that CameraTarget::LookAt was given
  // for it.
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
  bool changeAngle_ = false;        // whether the camera is in the near view, or has just left it
  std::optional<float> nearPitch_;  // pitch to return to in the near view
  bool isFromAfar_ = false;
  std::optional<float> streetYaw_;  // yaw to return to on the street, unless the player turns the map
  float smooth_ = 0;
  bool compassAndGyroMode_ = false, followUpMode_ = false;
  float amountMin_ = 0, amountMax_ = 0;
};

}  // namespace field
