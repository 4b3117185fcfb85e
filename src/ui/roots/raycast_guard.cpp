#include "ui/roots/raycast_guard.h"

#include <algorithm>

#include "engine/canvas/image.h"

namespace ui {

void RaycastGuard::OnCreateSingleton() {
  alpha_ = m_Image->colour().a;
  SetRatio(0);
}

void RaycastGuard::Go(State state) {
  state_ = state;
  m_Image->SetTakesHits(isPlayIn());
}

void RaycastGuard::SetRatio(float ratio) {
  const float alpha = std::clamp(alpha_ * ratio, 0.f, 1.f);
  m_Image->SetAlpha(alpha);
  m_Image->SetEnabled(alpha > 0);  // a hidden guard must not catch touches
}

void RaycastGuard::OnUpdate() {
  if (!isPlayIn() && !isPlayOut()) return;
  constexpr float kHaste = 8;  // the guard fades out this many times faster than it fades in
  const float step = engine::Engine::Current().clock().unscaledDelta;
  const float end = isPlayIn() ? m_FadeTime : 0;
  currentTime_ = std::clamp(currentTime_ + (isPlayIn() ? step : -kHaste * step), 0.f, m_FadeTime);
  SetRatio(currentTime_ / m_FadeTime);
  if (currentTime_ == end) state_ = isPlayIn() ? State::In : State::Out;
}

}  // namespace ui
