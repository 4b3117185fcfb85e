#include "ui/roots/fade.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/render/scene_drawer.h"

namespace ui {

void Fade::OnCreateSingleton() { SetAlpha(0); }

engine::Steps Fade::Hold() {
  auto picture = engine::TakePicture(m_Image->canvas()->order + 1);
  co_await engine::EndOfFrame{};
  m_Image->SetTexture(std::move(picture));
  m_CurrentTime = m_FadeTime;
  m_IsPlaying = false;
  SetAlpha(1);
}

void Fade::Play(float sign) {
  if (sign > 0) m_Image->SetTexture(nullptr);
  m_Sign = sign;
  m_IsPlaying = true;
}

void Fade::SetAlpha(float alpha) {
  alpha = std::clamp(alpha, 0.f, 1.f);
  const engine::Colour colour = isPicture() ? engine::Colour(1) : m_FadeColor;
  m_Image->SetColour({colour.r, colour.g, colour.b, alpha});
  m_Image->SetEnabled(alpha > 0);  // a transparent cover must not catch touches
}

void Fade::OnUpdate() {
  if (!m_IsPlaying) return;
  constexpr float kHaste = 2;  // a picture goes over into the next one, which needs less time than a colour
  const float step = engine::Engine::Current().clock().unscaledDelta * m_Sign * (isPicture() ? kHaste : 1);
  m_CurrentTime = std::clamp(m_CurrentTime + step, 0.f, m_FadeTime);
  SetAlpha(m_FadeTime > 0 ? m_CurrentTime / m_FadeTime : m_Sign);
  if (m_CurrentTime <= 0 || m_CurrentTime >= m_FadeTime) m_IsPlaying = false;
  if (m_CurrentTime <= 0) m_Image->SetTexture(nullptr);
}

}  // namespace ui
