#pragma once

#include <glm/mat3x3.hpp>

#include "engine/render/camera.h"

namespace field {

struct Map;

// The shader in which one view turns into another; once, after the renderer was made.
void AddTurnShader(engine::Renderer& renderer);

// Softens a cut: lets the last picture of the field fade over what comes next. Where both show the same
// place, the view turns from one to the other meanwhile, so that all that lies on the ground is seen once.
// Lives on the object of its engine::Camera, which draws after those of the field and works only meanwhile.
class CrossFadeCamera : public engine::Component {
 public:
  explicit CrossFadeCamera(const Map& map) : map_(map) {}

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

  // From where a picture shows the ground.
  struct View {
    glm::mat4 toEye{1}, projection{1};

    glm::mat3 ToPicture() const;  // x and z on the ground, to places from 0 to 1
  };

  View Now() const;
  void Keep();
  bool TurnsTo(const View& now, float passed);

  const Map& map_;
  engine::Ref<engine::Camera> camera_;
  std::shared_ptr<engine::Texture> picture_;
  View view_;  // of the picture
  std::shared_ptr<engine::Material> fade_, turn_;
  float holdTime_ = 0;  // left
  float elapsedTime_ = 0, duration_ = 0;
};

}  // namespace field
