#pragma once

#include <glm/mat3x3.hpp>

#include "engine/render/camera.h"

namespace field {

struct Map;

// Adds the shader that turns one view into another. Called once, after the renderer has been created.
void AddTurnShader(engine::Renderer& renderer);

// Softens a sudden change of the view: the last picture of the map fades over the new one. If both show the
// same place, the view also turns from one to the other, so that nothing on the ground is seen twice. A
// component of the object with its engine::Camera, which draws after the map's other cameras and is enabled
// only during a fade.
class CrossFadeCamera : public engine::Component {
 public:
  explicit CrossFadeCamera(const Map& map) : map_(map) {}

  // Keeps the picture of this frame on the screen until BeginCrossfade, but only for a short time if that is
  // never called. Nothing else ends it while the holder exists.
  void Hold(std::weak_ptr<void> holder = {});
  // Starts to fade the held picture or, if there is none, the picture of this frame. `duration` is in
  // seconds. `ratio` is the share of it that is skipped: at 0.5, the picture begins half faded.
  void BeginCrossfade(float duration = kDuration, float ratio = 0);
  void EndCrossfade();

  void OnCreate() override;
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  static constexpr float kDuration = .4f;

  // The position and projection of the camera that took a picture.
  struct View {
    glm::mat4 toEye{1}, projection{1};

    glm::mat3 ToPicture() const;  // converts x and z on the ground to places in the picture, 0 to 1
  };

  View Now() const;
  void Keep();
  bool TurnsTo(const View& now, float passed);

  const Map& map_;
  engine::Ref<engine::Camera> camera_;
  std::shared_ptr<engine::Texture> picture_;
  View view_;  // the view in which the picture was taken
  std::shared_ptr<engine::Material> fade_, turn_;
  float holdTime_ = 0;  // seconds left, once there is no holder
  std::weak_ptr<void> holder_;
  float elapsedTime_ = 0, duration_ = 0;
};

}  // namespace field
