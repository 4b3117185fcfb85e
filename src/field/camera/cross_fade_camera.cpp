#include "field/camera/cross_fade_camera.h"

#include "engine/render/screen.h"

namespace field {

void CrossFadeCamera::OnCreateSingleton() {
  m_Camera = object().Get<engine::Camera>();
  m_Camera->clear = engine::Clear::Nothing;
  m_Camera->cullingMask = 0;
  m_Camera->SetEnabled(false);
  m_Material = std::make_shared<engine::Material>();
  m_Material->shader = "UI";
}

void CrossFadeCamera::BeginCrossfade(float duration, float ratio) {
  if (duration <= 0) return;
  m_CrossFadeStartRequest = true;
  m_ElapsedTime = duration * ratio;
  m_Duration = duration;
}

void CrossFadeCamera::EndCrossfade() { m_ElapsedTime = m_Duration = 0; }

void CrossFadeCamera::OnUpdate() {
  m_Camera->commands.clear();
  const bool isFading = m_ElapsedTime < m_Duration;
  m_Camera->SetEnabled(isFading);
  if (!isFading) {
    m_Picture = nullptr;
    return;
  }
  if (std::exchange(m_CrossFadeStartRequest, false)) {
    const glm::ivec2 size = engine::Screen::size();
    m_Picture = engine::Texture::Drawn(size.x, size.y, engine::PixelFormat::Rgba8, engine::Filter::Point);
    m_Camera->commands.push_back({.from = nullptr, .to = {m_Picture, nullptr}, .through = nullptr});
  }
  m_ElapsedTime += engine::Engine::Current().clock().delta;
  const float alpha = std::max(0.f, 1 - m_ElapsedTime / m_Duration);
  m_Material->values.Set(engine::ValueId("_Color"), glm::vec4(1, 1, 1, alpha));
  m_Camera->commands.push_back({.from = m_Picture, .to = {}, .through = m_Material});
}

}  // namespace field
