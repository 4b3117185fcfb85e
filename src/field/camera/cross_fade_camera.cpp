#include "field/camera/cross_fade_camera.h"

#include "engine/render/screen.h"

namespace field {

void CrossFadeCamera::OnCreate() {
  m_Camera = object().Get<engine::Camera>();
  m_Camera->clear = engine::Clear::Nothing;
  m_Camera->cullingMask = 0;
  m_Camera->SetEnabled(false);
  m_Material = std::make_shared<engine::Material>();
  m_Material->shader = "UI";
}

void CrossFadeCamera::Hold() {
  constexpr float kMostSeconds = 1;
  if (m_HoldTime <= 0) m_Picture = nullptr;
  m_HoldTime = kMostSeconds;
}

void CrossFadeCamera::BeginCrossfade(float duration, float ratio) {
  constexpr float kSameCut = .1f;  // seconds: where the map changes, the camera turns a little later
  const bool hasJustBegun = m_Picture != nullptr && m_HoldTime <= 0 && m_ElapsedTime < kSameCut;
  if (duration <= 0 || hasJustBegun) return;
  if (std::exchange(m_HoldTime, 0) <= 0) m_Picture = nullptr;
  m_ElapsedTime = duration * ratio;
  m_Duration = duration;
}

void CrossFadeCamera::EndCrossfade() { m_HoldTime = m_ElapsedTime = m_Duration = 0; }

// Late: what a routine of this frame asks for is still drawn in it.
void CrossFadeCamera::OnLateUpdate() {
  m_Camera->commands.clear();
  const float delta = engine::Engine::Current().clock().delta;
  const bool isHeld = m_HoldTime > 0;
  m_Camera->SetEnabled(isHeld || m_ElapsedTime < m_Duration);
  if (!m_Camera->enabled()) {
    m_Picture = nullptr;
    return;
  }
  if (m_Picture == nullptr) Keep();
  if (!isHeld) {
    m_ElapsedTime += delta;
  } else if ((m_HoldTime -= delta) <= 0) {
    m_ElapsedTime = 0;
    m_Duration = kDuration;
  }
  const float alpha = isHeld ? 1 : std::max(0.f, 1 - m_ElapsedTime / m_Duration);
  m_Material->values.Set(engine::ValueId("_Color"), glm::vec4(1, 1, 1, alpha));
  m_Camera->commands.push_back({.from = m_Picture, .to = {}, .through = m_Material});
}

void CrossFadeCamera::Keep() {
  const glm::ivec2 size = engine::Screen::size();
  m_Picture = engine::Texture::Drawn(size.x, size.y, engine::PixelFormat::Rgba8, engine::Filter::Point);
  m_Camera->commands.push_back({.from = nullptr, .to = {m_Picture, nullptr}, .through = nullptr});
}

}  // namespace field
