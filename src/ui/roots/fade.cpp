#include "ui/roots/fade.h"

#include <algorithm>

namespace ui {

void Fade::OnCreateSingleton() { SetAlpha(0); }

void Fade::Play(float sign) {
  m_Sign = sign;
  m_IsPlaying = true;
}

void Fade::SetAlpha(float alpha) {
  alpha = std::clamp(alpha, 0.f, 1.f);
  m_Image->SetColour({m_FadeColor.r, m_FadeColor.g, m_FadeColor.b, alpha});
  m_Image->SetEnabled(alpha > 0);  // a transparent cover must not catch touches
}

void Fade::OnUpdate() {
  if (!m_IsPlaying) return;
  const float step = engine::Engine::Current().clock().unscaledDelta * m_Sign;
  m_CurrentTime = std::clamp(m_CurrentTime + step, 0.f, m_FadeTime);
  SetAlpha(m_FadeTime > 0 ? m_CurrentTime / m_FadeTime : m_Sign);
  if (m_CurrentTime <= 0 || m_CurrentTime >= m_FadeTime) m_IsPlaying = false;
}

}  // namespace ui
