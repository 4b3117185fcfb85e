#include "ui/widgets/download_progress.h"

#include <cmath>

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/scene/engine.h"

namespace ui {

void DownloadProgress::Setup(int currentValue, int maxValue) {
  UpdateValue(currentValue);
  m_DenomText->SetText(std::to_string(maxValue));
  m_Slider->SetRange(0, maxValue);
  m_Slider->Set(currentValue);
  isInitialized_ = true;
}

void DownloadProgress::UpdateValue(int value) {
  currentValue_ = value;
  m_NumberText->SetText(std::to_string(value));
}

void DownloadProgress::OnUpdate() {
  constexpr float kLeft = .037f;  // share of the remaining distance that is left after a second
  if (!isInitialized_) return;
  const float left = std::pow(kLeft, engine::Engine::Current().clock().delta);
  m_Slider->Set(currentValue_ + (m_Slider->value() - currentValue_) * left);
}

}  // namespace ui
