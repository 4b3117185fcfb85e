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
  explicit CameraTurning(CameraController& rig) : m_Rig(rig) {}

  glm::vec2 GetPivotAngle() const { return m_Parameter.angle; }
  void SetPivotAngle(const glm::vec2& angle) {
    m_Parameter.idealAngle = angle;
    m_NearPitch.reset();
  }
  void ResetRotation();  // north up, the shorter way
  // Called at once and with every change, as long as the owner lives.
  using RotationChanged = std::function<void(const glm::vec2& angle)>;
  template <class Owner>
  void AddListenerOfRotation(Owner& owner, RotationChanged call) {
    call(GetPivotAngle());
    m_OnRotationChanged.Add(owner, std::move(call));
  }

  // The yaw follows the compass, or in follow-up mode the node that the target was given for it.
  bool compassAndGyroMode() const { return m_CompassAndGyroMode; }
  void SetCompassAndGyroMode(bool on) { m_CompassAndGyroMode = on; }
  void SetViewRotation(const glm::quat& rotation) { m_FollowUpRotation = rotation; }
  void SetFollowUpMode(bool on) { m_FollowUpMode = on; }
  bool compassTurns() const;

  // -- For the rig
  void Begin(const engine::Object& pivot) { m_Parameter = TransformParameter(pivot); }
  void Update(float delta);

 private:
  void UpdateHeight(float farness, float delta);
  void UpdateNorth();
  AngleLimits UpdateLimits(float farness);
  void FollowFingers(const AngleLimits& pitch);

  CameraController& m_Rig;
  TransformParameter m_Parameter;
  glm::quat m_FollowUpRotation{1, 0, 0, 0};
  engine::Event<const glm::vec2&> m_OnRotationChanged;
  bool m_ChangeAngle = false;        // the near view has just been left
  std::optional<float> m_NearPitch;  // with which it was
  bool m_IsFromAfar = false;
  std::optional<float> m_StreetYaw;  // while north is up instead, until the player turns the map
  float m_Smooth = 0;
  bool m_CompassAndGyroMode = false, m_FollowUpMode = false;
  float m_AmountMin = 0, m_AmountMax = 0;
};

}  // namespace field
