#pragma once

#include "engine/canvas/layout_group.h"
#include "engine/canvas/text.h"

namespace ui::theme {

// Keeps a layout element at least as large as a text, plus a margin.
class ApplyTextSizeToElement : public engine::Component {
 public:
  engine::Wired<engine::Text> m_Text{"m_Text"};
  engine::Wired<engine::LayoutElement> m_LayoutElement{"m_LayoutElement"};
  float m_PaddingWidth = 0, m_PaddingHeight = 0;

  void OnUpdate() override {
    m_LayoutElement->SetMinimum(0, m_Text->preferredWidth() + m_PaddingWidth);
    m_LayoutElement->SetMinimum(1, m_Text->preferredHeight() + m_PaddingHeight);
  }
};

}  // namespace ui::theme
