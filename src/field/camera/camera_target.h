#pragma once

#include "engine/scene/object.h"
#include "field/camera/transform_parameter.h"

namespace field {

class CameraController;

// The point of the world that the camera looks at: it follows somebody, or the fingers. From afar the camera
// stays, and the map moves and shrinks below it instead. Part of the camera rig.
class CameraTarget {
 public:
  explicit CameraTarget(CameraController& rig) : m_Rig(rig) {}

  // Follows a node. The view turns with the second one, and drags below the third turn it the other way.
  void LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
              engine::Object* pivotRotationThresholdTransform);
  void LookAt();  // lets go
  // Lets go, and looks there: at once, or from afar gliding over the map where `glides`.
  void SetRootAmount(const glm::vec3& position, bool glides);
  void GlideTo(const glm::vec3& position);  // lets go, too; for what is near
  bool isLookAtMode() const { return static_cast<bool>(m_LookAtTransform); }
  engine::Object* lookAtTransform() const { return m_LookAtTransform.get(); }
  // A screen moves the camera: slower, and not held to the map's edges.
  bool stagedMode() const { return m_StagedMode; }
  void SetStagedMode(bool on) { m_StagedMode = on; }

  // The point of the world in the middle of the region maps; zero while the camera itself moves.
  glm::vec3 rootRelativePosition() const { return m_RelativeMode ? m_Shown : glm::vec3(0); }
  bool isRootStopped() const { return m_RootStopped; }

  // -- For the rig
  engine::Object* followUpTransform() const { return m_FollowUpTransform.get(); }
  engine::Object* pivotRotationThreshold() const { return m_PivotRotationThresholdTransform.get(); }
  bool raisesPivot() const { return m_PivotOffsetEnable; }
  float mapScale() const { return m_MapScale; }
  void SetMapScale(float scale);
  void Begin(const engine::Object& root) { m_Parameter = TransformParameter(root); }
  void Update(float delta);
  void OnResetPosition(const glm::vec3& worldShift);  // the game centre has moved

 private:
  bool isFromAfar() const;
  void PlaceRoot();
  void FollowTarget(float delta);
  void MoveRoot(const glm::vec2& move);
  void PushBack();
  glm::vec3 WithinCountry(const glm::vec3& place) const;

  CameraController& m_Rig;
  TransformParameter m_Parameter;
  glm::vec3 m_Shown{0};  // from afar, in the middle of the picture
  engine::Ref<engine::Object> m_LookAtTransform, m_FollowUpTransform, m_PivotRotationThresholdTransform;
  bool m_PivotOffsetEnable = false;  // from the first target on
  bool m_RootStopped = false, m_StagedMode = false;
  bool m_RelativeMode = false;  // the map moves, not the camera
  float m_MapScale = 1;
};

}  // namespace field
