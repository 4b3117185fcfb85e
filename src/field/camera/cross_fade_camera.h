#pragma once

#include "engine/render/camera.h"

namespace field {

// Softens a cut: lets the last picture of the field fade over what comes next. Lives on the object of its
// engine::Camera, which draws after those of the field and works only meanwhile.
class CrossFadeCamera : public engine::Component {
 public:
  // Keeps the field on the screen as it is drawn in this frame, until the cut has been made and
  // BeginCrossfade lets it go. It isn't kept for long, whatever happens.
  void Hold();
  // Begins with the picture that is held, or else with the one that is drawn in this frame. The duration is
  // in seconds, `ratio` how much of it has passed from the start: at 0.5 the picture begins half faded.
  void BeginCrossfade(float duration = kDuration, float ratio = 0);
  void EndCrossfade();

  void OnCreate() override;
  void OnLateUpdate() override;

 private:
  static constexpr float kDuration = .4f;

  void Keep();

  engine::Ref<engine::Camera> camera_;
  std::shared_ptr<engine::Texture> picture_;
  std::shared_ptr<engine::Material> material_;
  float holdTime_ = 0;  // left
  float elapsedTime_ = 0, duration_ = 0;
};

}  // namespace field
