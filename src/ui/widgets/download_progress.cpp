#include "ui/widgets/download_progress.h"

#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"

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
  constexpr float kShare = .104f;  // share of the remaining distance by which the bar moves in a frame
  if (isInitialized_) m_Slider->Set(m_Slider->value() + (currentValue_ - m_Slider->value()) * kShare);
}

}  // namespace ui
