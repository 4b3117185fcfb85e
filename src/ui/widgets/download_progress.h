#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace ui {

// Shows the progress of a download: two numbers, and a bar that follows them smoothly.
class DownloadProgress : public engine::Component {
 public:
  engine::Wired<engine::Slider> m_Slider{"m_Slider"};
  engine::Wired<engine::Text> m_NumberText{"m_NumberText"};  // what has been downloaded
  engine::Wired<engine::Text> m_DenomText{"m_DenomText"};    // the total

  void Setup(int currentValue, int maxValue);
  void UpdateValue(int value);

  void OnUpdate() override;

 private:
  int currentValue_ = 0;
  bool isInitialized_ = false;
};

}  // namespace ui
