#pragma once

#include "engine/scene/object.h"
#include "field/camera/transform_parameter.h"

namespace field {

class CameraController;

// The point of the world that the camera looks at: it follows somebody, or the fingers. From afar the camera
// stays, and the map moves and shrinks below it instead. Part of the camera rig.
class CameraTarget {
 public:
  explicit CameraTarget(CameraController& rig) : rig_(rig) {}

  // Follows a node. The view turns with the second one, and drags below the third turn it the other way.
  void LookAt(engine::Object& lookAtTransform, engine::Object* followUpTransform,
              engine::Object* pivotRotationThresholdTransform);
  void LookAt();  // lets go
  // Lets go, and looks there: at once, or from afar gliding over the map where `glides`.
  void SetRootAmount(const glm::vec3& position, bool glides);
  void GlideTo(const glm::vec3& position);  // lets go, too; for what is near
  bool isLookAtMode() const { return static_cast<bool>(lookAtTransform_); }
  engine::Object* lookAtTransform() const { return lookAtTransform_.get(); }
  // A screen moves the camera: slower, and not held to the map's edges.
  bool stagedMode() const { return stagedMode_; }
  void SetStagedMode(bool on) { stagedMode_ = on; }

  // The point of the world in the middle of the region maps; zero while the camera itself moves.
  glm::vec3 rootRelativePosition() const { return relativeMode_ ? shown_ : glm::vec3(0); }
  bool isRootStopped() const { return rootStopped_; }
  // On its way still, as a hand or a tap has sent it, and not slowly.
  bool isGliding() const { return isGliding_; }

  // -- For the rig
  engine::Object* followUpTransform() const { return followUpTransform_.get(); }
  engine::Object* pivotRotationThreshold() const { return pivotRotationThresholdTransform_.get(); }
  bool raisesPivot() const { return raisesPivot_; }
  float mapScale() const { return mapScale_; }
  void SetMapScale(float scale);
  void Begin(const engine::Object& root) { pose_ = TransformParameter(root); }
  void Update(float delta);
  void OnResetPosition(const glm::vec3& worldShift);  // the game centre has moved

 private:
  bool isFromAfar() const;
  void PlaceRoot();
  void FollowTarget(float delta);
  void MoveRoot(const glm::vec2& move);
  void PushBack();
  float pixel() const;  // of the ground, as large as it is in the middle of the picture
  glm::vec3 WithinCountry(const glm::vec3& place) const;

  CameraController& rig_;
  TransformParameter pose_;
  glm::vec3 shown_{0};  // from afar, in the middle of the picture
  engine::Ref<engine::Object> lookAtTransform_, followUpTransform_, pivotRotationThresholdTransform_;
  bool raisesPivot_ = false;  // from the first target on
  bool rootStopped_ = false, isGliding_ = false, stagedMode_ = false;
  bool relativeMode_ = false;  // the map moves, not the camera
  float mapScale_ = 1;
};

}  // namespace field
