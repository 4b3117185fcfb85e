#pragma once

#include "engine/scene/object.h"
#include "field/camera/transform_parameter.h"

namespace field {

class CameraController;

// Moves the point of the world that the camera looks at, which follows an object or the player's fingers. On
// region maps, the camera stays, and the map moves and shrinks below it instead. Part of the camera rig.
class CameraTarget {
 public:
  explicit CameraTarget(CameraController& rig) : rig_(rig) {}

  // Follows an object. In follow-up mode, the view turns with `followUpTransform`. On the screen, drags that
  // begin below `pivotRotationThresholdTransform` rotate the view the other way.
  void LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
              engine::Object* pivotRotationThresholdTransform);
  void LookAt();  // stops following
  // Stops following, and looks at a position: immediately or, with `glides` on region maps, by gliding there.
  void SetRootAmount(const glm::vec3& position, bool glides);
  void GlideTo(const glm::vec3& position);  // also stops following; for near positions
  bool isLookAtMode() const { return static_cast<bool>(lookAtTransform_); }
  engine::Object* lookAtTransform() const { return lookAtTransform_.get(); }
  // Whether a screen moves the camera. It is then slower, and isn't kept within the map's edges.
  bool stagedMode() const { return stagedMode_; }
  void SetStagedMode(bool on) { stagedMode_ = on; }

  // Returns the point of the world in the middle of the region maps, or zero near the ground, where the
  // camera moves instead of the map.
  glm::vec3 rootRelativePosition() const { return relativeMode_ ? shown_ : glm::vec3(0); }
  float pixel() const;  // size of a pixel on the ground, in the middle of the picture
  bool isRootStopped() const { return rootStopped_; }
  // Whether the view is still moving quickly after a drag or a tap.
  bool isGliding() const { return isGliding_; }

  // -- For the rig
  engine::Object* followUpTransform() const { return followUpTransform_.get(); }
  engine::Object* pivotRotationThreshold() const { return pivotRotationThresholdTransform_.get(); }
  bool raisesPivot() const { return raisesPivot_; }
  float mapScale() const { return mapScale_; }
  void SetMapScale(float scale);
  void Begin(const engine::Object& root) { pose_ = TransformParameter(root); }
  void Update(float delta);
  void OnResetPosition(const glm::vec3& worldShift);  // called when the game centre has moved

 private:
  bool isFromAfar() const;
  void PlaceRoot();
  void FollowTarget(float delta);
  void MoveRoot(const glm::vec2& move);
  void PushBack();
  glm::vec3 WithinCountry(const glm::vec3& place) const;

  CameraController& rig_;
  TransformParameter pose_;
  glm::vec3 shown_{0};  // the point in the middle of the picture
  engine::Ref<engine::Object> lookAtTransform_, followUpTransform_, pivotRotationThresholdTransform_;
  bool raisesPivot_ = false;  // true from the first target on
  bool rootStopped_ = false, isGliding_ = false, stagedMode_ = false;
  bool relativeMode_ = false;  // whether the map moves instead of the camera
  float mapScale_ = 1;
};

}  // namespace field
