#include "ui/roots/fade.h"

#include <algorithm>

#include "engine/canvas/canvas.h"
#include "engine/render/draw_source.h"

namespace ui {

void Fade::OnCreateSingleton() { SetAlpha(0); }

engine::Steps Fade::Hold() {
  auto picture = engine::TakePicture(m_Image->canvas()->order + 1);
  co_await engine::EndOfFrame{};
  m_Image->SetTexture(std::move(picture));
  currentTime_ = m_FadeTime;
  isPlaying_ = false;
  SetAlpha(1);
}

void Fade::Play(float sign) {
  if (sign > 0) m_Image->SetTexture(nullptr);
  sign_ = sign;
  isPlaying_ = true;
}

void Fade::SetAlpha(float alpha) {
  alpha = std::clamp(alpha, 0.f, 1.f);
  const engine::Colour colour = isPicture() ? engine::Colour(1) : colour_;
  m_Image->SetColour({colour.r, colour.g, colour.b, alpha});
  m_Image->SetEnabled(alpha > 0);  // a transparent cover must not catch touches
}

void Fade::OnUpdate() {
  if (!isPlaying_) return;
  constexpr float kHaste = 2;  // a picture fades this many times faster than a colour
  const float step = engine::Engine::Current().clock().unscaledDelta * sign_ * (isPicture() ? kHaste : 1);
  currentTime_ = std::clamp(currentTime_ + step, 0.f, m_FadeTime);
  SetAlpha(m_FadeTime > 0 ? currentTime_ / m_FadeTime : sign_);
  if (currentTime_ <= 0 || currentTime_ >= m_FadeTime) isPlaying_ = false;
  if (currentTime_ <= 0) m_Image->SetTexture(nullptr);
}

}  // namespace ui
