#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "engine/render/camera.h"
#include "field/camera/camera_target.h"
#include "field/camera/camera_turning.h"
#include "field/camera/camera_zoom.h"
#include "field/camera/gesture_input.h"
#include "field/camera/main_camera.h"

namespace field {

struct Map;

// The rig of the field camera. It has three nodes, each of which is moved smoothly by a separate class:
//   root       on the ground, at the point looked at          CameraTarget
//   pivot      its height above the root, by pitch and yaw    CameraTurning
//   viewpoint  behind the pivot by the distance               CameraZoom
// The rig updates these classes, hands the camera over between screens, and sets the pose of the main camera
// late in every frame.
class CameraController : public engine::Component {
 public:
  CameraController(const Map& map, const save::Settings& settings) : map_(map), gestures_(*this, settings) {}

  static constexpr float kFarthest = 1600;  // beyond this distance, the map shrinks instead

  // -- Set by the scene
  engine::Wired<engine::Object> m_RootTransform{"m_RootTransform"}, m_PivotTransform{"m_PivotTransform"},
      m_ViewpointTransform{"m_ViewpointTransform"};
  engine::Ref<engine::Camera> m_SubCamera;                   // draws the labels on the map
  std::vector<engine::Ref<engine::Component>> m_Behaviours;  // enabled only while the map takes touches

  // -- Its parts, and the map that it belongs to
  const Map& map() const { return map_; }
  CameraTarget& target() { return target_; }
  const CameraTarget& target() const { return target_; }
  CameraTurning& turning() { return turning_; }
  const CameraTurning& turning() const { return turning_; }
  CameraZoom& zoom() { return zoom_; }
  const CameraZoom& zoom() const { return zoom_; }
  GestureInput& gestures() { return gestures_; }
  engine::Object& root() const { return *m_RootTransform; }
  engine::Object& pivot() const { return *m_PivotTransform; }
  engine::Object& viewpoint() const { return *m_ViewpointTransform; }
  float fieldOfView() const;

  // -- Handing over
  using engine::Component::SetEnabled;
  void SetEnabled(bool enabled, bool input);
  void BackupCamera();
  void RestoreCamera();

  // Sets the scale of the region maps. The MapManager calls this whenever the scale changes. The viewpoint
  // moves immediately, so that no frame shows the new scale from the old distance.
  void SetMapScale(float scale);
  // Shakes the camera, more and more gently towards the end.
  void PlayShake(float seconds) { shake_.left = std::max(shake_.left, seconds); }

  void OnStart() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnUpdate() override;

 private:
  struct ShakeParameter {
    float left = 0;  // seconds until the shaking ends
    bool directionX = false, directionY = false;
    float elapsedTime = 0;
  };

  glm::vec3 ViewpointPosition() const;
  void UpdateViewpointShake(float delta);
  void PlaceMainCamera(MainCamera& camera);

  const Map& map_;
  GestureInput gestures_;
  CameraTarget target_{*this};
  CameraTurning turning_{*this};
  CameraZoom zoom_;
  bool parametersMade_ = false;
  ShakeParameter shake_;
};

}  // namespace field
