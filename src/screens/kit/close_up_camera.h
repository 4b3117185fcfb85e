#pragma once

#include "engine/canvas/pointer.h"
#include "field/camera/main_camera.h"
#include "field/camera/transform_parameter.h"

namespace field {
struct Map;
}

namespace screens {

// The camera of screens that show something close up, such as a character or a spot. Like the field camera,
// it has three nodes. The pivot and the viewpoint ease towards the places that the screen sets, and drags
// turn the pivot. While this component is enabled, the main camera takes the pose of the viewpoint.
class CloseUpCamera : public engine::Component {
 public:
  explicit CloseUpCamera(const field::Map& map) : map_(map) {}

  // -- Set by the template. The nodes have the pose with which the screen begins.
  engine::Wired<engine::Object> m_RootTransform{"m_RootTransform"}, m_PivotTransform{"m_PivotTransform"},
      m_ViewpointTransform{"m_ViewpointTransform"};
  bool m_FromField = true;          // starts where the last camera was, and leaves its pose to the next one
  bool m_PitchingDirection = true;  // true: a drag upwards moves the camera down
  float m_FieldOfView = 60;
  field::AngleLimits m_PitchLimits{-10, 70};     // degrees
  glm::vec2 m_AngleScaling{.12f, .3f};           // degrees per pixel of a drag: pitch, yaw
  float m_AmountSmooth = 10, m_AngleSmooth = 8;  // share of the remaining way per second

  // Moves smoothly to another place.
  void TurnTo(const glm::vec3& place);
  void SetPivotAmount(const glm::vec3& position) { pivot_.idealAmount = position; }
  void SetViewpointAmount(const glm::vec3& position) { viewpoint_.idealAmount = position; }
  void SetPivotAngle(const glm::vec2& angle) { pivot_.idealAngle = angle; }

  // Sets the height on the screen above which a drag turns the view the other way round, like a turntable
  // that is moved by its far edge. Without a node, this is the top of the lowest quarter.
  void SetPivotRotationPositionThreshold(engine::Object* node) { pivotRotationThresholdTransform_ = node; }
  void OnDragToPivotRotation(const engine::PointerEvent& drag);

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  void StartFromHere();
  void PlaceMainCamera(field::MainCamera& camera) const;

  const field::Map& map_;
  field::TransformParameter pivot_, viewpoint_;
  std::optional<glm::vec2> pivotUpdater_;  // the turn of the last drag, until it is applied
  engine::Ref<engine::Object> pivotRotationThresholdTransform_;
};

// The pose with which a close-up begins, relative to the camera's object. The default shows a character from
// the front, from head to foot.
struct CloseUpPose {
  float height = 3.4f;
  glm::vec2 angle{8, 180};  // pitch and yaw, degrees
  float distance = 12;
};
// Adds the camera with its nodes to a template.
CloseUpCamera& AddCloseUpCamera(engine::Object& object, const field::Map& map, const CloseUpPose& pose);

}  // namespace screens
