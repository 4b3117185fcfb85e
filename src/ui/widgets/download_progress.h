#pragma once

#include "engine/canvas/names.h"
#include "engine/scene/component.h"

namespace ui {

// How far a download has come: two numbers, and a bar that glides after them.
class DownloadProgress : public engine::Component {
 public:
  engine::Wired<engine::Slider> m_Slider{"m_Slider"};
  engine::Wired<engine::Text> m_NumberText{"m_NumberText"};  // of what is there
  engine::Wired<engine::Text> m_DenomText{"m_DenomText"};    // of all

  void Setup(int currentValue, int maxValue);
  void UpdateValue(int value);

  void OnUpdate() override;

 private:
  int currentValue_ = 0;
  bool isInitialized_ = false;
};

}  // namespace ui
