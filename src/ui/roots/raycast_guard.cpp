#include "ui/roots/raycast_guard.h"

#include <algorithm>

#include "engine/canvas/image.h"

namespace ui {

void RaycastGuard::OnCreateSingleton() {
  m_Alpha = m_Image->colour().a;
  SetRatio(0);
}

void RaycastGuard::Go(State state) {
  m_State = state;
  m_Image->SetTakesHits(isPlayIn());
}

void RaycastGuard::SetRatio(float ratio) {
  const float alpha = std::clamp(m_Alpha * ratio, 0.f, 1.f);
  m_Image->SetAlpha(alpha);
  m_Image->SetEnabled(alpha > 0);  // a hidden guard must not catch touches
}

void RaycastGuard::OnUpdate() {
  if (!isPlayIn() && !isPlayOut()) return;
  constexpr float kHaste = 8;  // what was waited for is there
  const float step = engine::Engine::Current().clock().unscaledDelta;
  const float end = isPlayIn() ? m_FadeTime : 0;
  m_CurrentTime = std::clamp(m_CurrentTime + (isPlayIn() ? step : -kHaste * step), 0.f, m_FadeTime);
  SetRatio(m_CurrentTime / m_FadeTime);
  if (m_CurrentTime == end) m_State = isPlayIn() ? State::In : State::Out;
}

}  // namespace ui
