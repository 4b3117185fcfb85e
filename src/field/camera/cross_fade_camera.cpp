#include "field/camera/cross_fade_camera.h"

#include "engine/render/screen.h"
#include "engine/render/texture.h"

namespace field {

void CrossFadeCamera::OnCreate() {
  camera_ = object().Get<engine::Camera>();
  camera_->clear = engine::Clear::Nothing;
  camera_->cullingMask = 0;
  camera_->SetEnabled(false);
  material_ = std::make_shared<engine::Material>();
  material_->shader = "UI";
}

void CrossFadeCamera::Hold() {
  constexpr float kMostSeconds = 1;
  if (holdTime_ <= 0) picture_ = nullptr;
  holdTime_ = kMostSeconds;
}

void CrossFadeCamera::BeginCrossfade(float duration, float ratio) {
  constexpr float kSameCut = .1f;  // seconds: where the map changes, the camera turns a little later
  const bool hasJustBegun = picture_ != nullptr && holdTime_ <= 0 && elapsedTime_ < kSameCut;
  if (duration <= 0 || hasJustBegun) return;
  if (std::exchange(holdTime_, 0) <= 0) picture_ = nullptr;
  elapsedTime_ = duration * ratio;
  duration_ = duration;
}

void CrossFadeCamera::EndCrossfade() { holdTime_ = elapsedTime_ = duration_ = 0; }

// Late: what a routine of this frame asks for is still drawn in it.
void CrossFadeCamera::OnLateUpdate() {
  camera_->commands.clear();
  const float delta = engine::Engine::Current().clock().delta;
  const bool isHeld = holdTime_ > 0;
  camera_->SetEnabled(isHeld || elapsedTime_ < duration_);
  if (!camera_->enabled()) {
    picture_ = nullptr;
    return;
  }
  if (picture_ == nullptr) Keep();
  if (!isHeld) {
    elapsedTime_ += delta;
  } else if ((holdTime_ -= delta) <= 0) {
    elapsedTime_ = 0;
    duration_ = kDuration;
  }
  const float alpha = isHeld ? 1 : std::max(0.f, 1 - elapsedTime_ / duration_);
  material_->values.Set(engine::ValueId("_Color"), glm::vec4(1, 1, 1, alpha));
  camera_->commands.push_back({.from = picture_, .to = {}, .through = material_});
}

void CrossFadeCamera::Keep() {
  const glm::ivec2 size = engine::Screen::size();
  picture_ = engine::Texture::Drawn(size.x, size.y, engine::PixelFormat::Rgba8, engine::Filter::Point);
  camera_->commands.push_back({.from = nullptr, .to = {picture_, nullptr}, .through = nullptr});
}

}  // namespace field
