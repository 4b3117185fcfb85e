#pragma once

#include <algorithm>
#include <array>
#include <functional>
#include <utility>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/camera.h"
#include "field/camera/camera_settings.h"
#include "field/camera/gesture_input.h"
#include "field/camera/main_camera.h"
#include "field/camera/transform_parameter.h"
#include "field/camera/zoom_levels.h"
#include "framework/objects/singleton.h"

namespace field {

// The rig of the field camera, three nodes that ease towards where input, zoom rows, targets and screens push
// them:
//   root       on the ground, at the point looked at
//   pivot      its height above the root; turned by pitch and yaw
//   viewpoint  behind the pivot by the distance; the main camera takes its pose late in every frame
// From afar the viewpoint stops, and the map shrinks and moves below it instead (the main camera's mode
// Percent).
class CameraController : public framework::SingletonBehaviour<CameraController> {
 public:
  explicit CameraController(const save::Settings& settings) : m_Gestures(*this, settings) {}

  // -- Set by the scene
  engine::Wired<engine::Object> m_RootTransform{"m_RootTransform"}, m_PivotTransform{"m_PivotTransform"},
      m_ViewpointTransform{"m_ViewpointTransform"};
  float m_FieldOfView = 40;
  engine::Ref<engine::Camera> m_SubCamera;                       // through which labels in the field are seen
  std::vector<engine::Ref<engine::Component>> m_BehaviourArray;  // work only while the field takes touches
  RootSetting m_RootSetting;
  PivotSetting m_PivotSetting;
  ViewpointSetting m_ViewpointSetting;
  ShakeSetting m_ShakeSetting;

  using engine::Component::SetEnabled;
  void SetEnabled(bool enabled, bool input);

  // -- Zoom. A higher row is nearer to the ground.
  void ChangeZoomLevel(bool up);
  void SetZoomLevelIndex(int zoomLevelIndex);
  void SetNearViewLock(ViewLockMode value, bool force);
  int GetNearLimit() const { return LimitsOf(m_NearViewLockMode).near; }
  int GetFarLimit() const { return LimitsOf(m_NearViewLockMode).far; }
  int zoomLevelIndex() const { return m_ZoomLevelIndex; }
  int dispZoomLevelIndex() const { return maxZoomLevelIndex() - m_ZoomLevelIndex; }  // as the player reads it
  int maxZoomLevelIndex() const { return static_cast<int>(kZoomLevels.size()) - 1; }
  int minZoomLevelIndex() const { return 0; }
  bool isZoomLevelMax() const { return m_ZoomLevelIndex >= GetNearLimit(); }
  bool isZoomLevelMin() const { return m_ZoomLevelIndex <= GetFarLimit(); }
  const std::array<int, 3>& tiles() const;
  float idealAmountZ() const { return m_ViewpointParameter.idealAmount.z; }
  void SetIdealAmountZ(float z) { m_ViewpointParameter.idealAmount.z = z; }
  // The distance as a negative number. It may lie beyond where the viewpoint stops: map levels follow it.
  float viewPointParam_AmountZ() const { return m_ViewpointParameter.amount.z; }
  bool isViewpointStopped() const;

  // -- What it looks at
  void LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
              engine::Object* pivotRotationThresholdTransform, bool pivotOffsetEnable);
  void LookAt();  // lets go
  // Jumps there and lets go; with `shift` the map follows too.
  void SetRootAmount(const glm::vec3& position, bool shift);
  bool isLookAtMode() const { return static_cast<bool>(m_LookAtTransform); }
  engine::Object* lookAtTransform() const { return m_LookAtTransform.get(); }
  bool isRootStopped() const { return m_RootStopped; }
  // Where the middle of the region maps lies; zero while the camera itself moves.
  glm::vec3 rootRelativePosition() const;
  bool relativeMode() const { return m_RelativeMode; }
  // The scale of the region maps, from the map manager whenever it changes (zoomBaseScale_Total). The camera
  // takes its place for it at once, so that no picture shows the one without the other.
  void SetMapScale(float scale);
  // A screen moves the camera: slower, and not held to the map's edges.
  bool stagedMode() const { return m_StagedMode; }
  void SetStagedMode(bool on) { m_StagedMode = on; }

  // -- Turning: pitch and yaw, in degrees
  glm::vec2 GetPivotAngle() const { return m_PivotParameter.angle; }
  void SetPivotAngle(const glm::vec2& angle) { m_PivotParameter.idealAngle = angle; }
  void ResetRotation();  // north up, the shorter way
  using RotationChanged = std::function<void(const glm::vec2& angle)>;
  void SetRotationChangedListener(RotationChanged call);
  static void ResetRotationChangedListener();
  void SetViewRotation(const glm::quat& rotation) { m_FollowUpRotation = rotation; }
  // The yaw follows the compass, or in follow-up mode the node that LookAt was given for it.
  bool compassAndGyroMode() const { return m_CompassAndGyroMode; }
  void SetCompassAndGyroMode(bool on) { m_CompassAndGyroMode = on; }
  bool compassTurns() const { return m_CompassAndGyroMode && m_NearViewLockMode == ViewLockMode::Normal; }
  void SetFollowUpMode(bool on) { m_FollowUpMode = on; }
  bool topViewMode() const { return m_TopViewMode; }
  void SetTopViewMode(bool on);

  // Trembles, less and less towards the end.
  void PlayShake(float seconds) { m_Shake.left = std::max(m_Shake.left, seconds); }

  // -- Hand-over to the cameras of other screens
  void BackupCamera();
  void RestoreCamera();

  // -- Touch
  GestureInput& gestures() { return m_Gestures; }
  bool IsClickEnable() const { return m_Gestures.IsClickEnable(); }  // not while the map is dragged
  using DragUpdate = std::function<void(bool topViewMode, bool isDrag, bool isStart)>;
  template <class Owner>
  static void AddListenerOfCameraDragUpdate(Owner& owner, DragUpdate call) {
    if (CameraController* self = instance()) self->m_Gestures.onDragUpdate.Add(owner, std::move(call));
  }
  engine::Object* pivotRotationThreshold() const { return m_PivotRotationThresholdTransform.get(); }

  engine::Object& root() const { return *m_RootTransform; }
  engine::Object& pivot() const { return *m_PivotTransform; }
  engine::Object& viewpoint() const { return *m_ViewpointTransform; }
  engine::Camera* subCamera() const { return m_SubCamera.get(); }

  // The farthest place of the viewpoint; beyond it, the map shrinks.
  static constexpr float kCameraHeightLimit = -1600;

  static float GetRatio(float current, float min, float max);
  // Where the line through both points meets the ground.
  static glm::vec3 IntersectOnGround(const glm::vec3& from, const glm::vec3& to);

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 protected:
  void OnCreateSingleton() override;

 private:
  struct ShakeParameter {
    float left = 0;  // seconds
    bool directionX = false, directionY = false;
    float elapsedTime = 0;
  };

  void SetRow(int row);
  void Release(bool pivotOffsetEnable);
  void UpdateViewpointTransform(float delta);
  glm::vec3 ViewpointPosition() const;
  void UpdateViewpointShake(float delta);
  void UpdatePivotTransform(float delta);
  void UpdateRootTransform(float delta);
  void UpdatePercentMode();
  void PlaceRoot();
  void PlaceViewpoint();
  void MoveRoot(const glm::vec2& move);
  void PushBack();
  engine::GeoBox ViewedArea(const engine::GeoPoint& centre) const;
  void PlaceMainCamera(MainCamera& camera);
  void OnResetPosition();  // the game centre has moved to the root

  GestureInput m_Gestures;
  bool m_ParametersMade = false;
  TransformParameter m_RootParameter, m_PivotParameter, m_ViewpointParameter;
  ShakeParameter m_Shake;
  engine::Ref<engine::Object> m_LookAtTransform, m_FollowUpTransform, m_PivotRotationThresholdTransform;
  glm::quat m_FollowUpRotation{1, 0, 0, 0};
  RotationChanged m_OnRotationChanged;
  int m_ZoomLevelIndex = 0;
  bool m_ChangeAngle = false;
  bool m_CompassAndGyroMode = false;
  bool m_FollowUpMode = false;
  ViewLockMode m_NearViewLockMode = ViewLockMode::Normal;
  bool m_PivotOffsetEnable = false;
  bool m_RootStopped = false;
  bool m_StagedMode = false;
  bool m_TopViewMode = false;
  float m_PivotAmountMin = 0, m_PivotAmountMax = 0;
  glm::vec3 m_TileShiftCurrent{0}, m_TileShiftDestinationValue{0}, m_PhasePositionGap{0};
  bool m_RelativeMode = false;
  float m_MapScale = 1;
};

}  // namespace field
