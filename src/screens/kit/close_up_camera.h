#pragma once

#include "engine/canvas/pointer.h"
#include "field/camera/main_camera.h"
#include "field/camera/transform_parameter.h"

namespace field {
struct Map;
}

namespace screens {

// The camera of the screens that look at something from near: a character, a spot. Three nodes like the field
// camera's; the pivot and the viewpoint in it ease towards the places that the screen gives them, and drags
// turn the pivot. The main camera takes the pose of the viewpoint while this is enabled.
class CloseUpCamera : public engine::Component {
 public:
  explicit CloseUpCamera(const field::Map& map) : map_(map) {}

  // -- Set by the template. The nodes stand as the screen is to begin.
  engine::Wired<engine::Object> m_RootTransform{"m_RootTransform"}, m_PivotTransform{"m_PivotTransform"},
      m_ViewpointTransform{"m_ViewpointTransform"};
  bool m_FromField = true;          // starts where the last camera was, and leaves its pose to the next one
  bool m_PitchingDirection = true;  // a drag upwards looks from below
  float m_FieldOfView = 60;
  field::AngleLimits m_PitchLimits{-10, 70};     // degrees
  glm::vec2 m_AngleScaling{.12f, .3f};           // degrees for a pixel of a drag: pitch, yaw
  float m_AmountSmooth = 10, m_AngleSmooth = 8;  // share of the way left that is covered per second

  // Looks at another place, to which the picture glides.
  void TurnTo(const glm::vec3& place);
  void SetPivotAmount(const glm::vec3& position) { pivot_.idealAmount = position; }
  void SetViewpointAmount(const glm::vec3& position) { viewpoint_.idealAmount = position; }
  void SetPivotAngle(const glm::vec2& angle) { pivot_.idealAngle = angle; }

  // Above this point of the picture a drag turns the other way, as it does with a thing on a table that is
  // held by its far edge. Without one, above the lowest quarter.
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
  std::optional<glm::vec2> pivotUpdater_;  // the turn that the last drag asks for
  engine::Ref<engine::Object> pivotRotationThresholdTransform_;
};

// Where a close-up begins, seen from the object of the camera: how high it looks, from where, and how far. A
// figure is shown from the front, from head to foot.
struct CloseUpPose {
  float height = 3.4f;
  glm::vec2 angle{8, 180};  // pitch and yaw, degrees
  float distance = 12;
};
// Adds the camera with its nodes to a template.
CloseUpCamera& AddCloseUpCamera(engine::Object& object, const field::Map& map, const CloseUpPose& pose);

}  // namespace screens
