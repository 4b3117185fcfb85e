#include "ui/widgets/download_progress.h"

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"

namespace ui {

void DownloadProgress::Setup(int currentValue, int maxValue) {
  UpdateValue(currentValue);
  m_DenomText->SetText(std::to_string(maxValue));
  m_Slider->SetRange(0, maxValue);
  m_Slider->Set(currentValue);
  m_IsInitialized = true;
}

void DownloadProgress::UpdateValue(int value) {
  m_CurrentValue = value;
  m_NumberText->SetText(std::to_string(value));
}

void DownloadProgress::OnUpdate() {
  constexpr float kShare = .104f;  // of the way still to go, a frame
  if (m_IsInitialized) m_Slider->Set(m_Slider->value() + (m_CurrentValue - m_Slider->value()) * kShare);
}

}  // namespace ui
