#pragma once

#include "engine/canvas/graphic.h"

namespace ui {

// Multiplies the colours of several graphics by one colour, for example to dim a row that can't be chosen. It
// applies to the colours that they had when the group was created.
class GraphicsGroup : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Graphic>> m_Graphics;  // the graphics to colour, set by the template

  void SetMultiplyColor(const engine::Colour& colour) {
    if (std::exchange(multiplyColor_, colour) == colour) return;
    for (std::size_t i = 0; i < own_.size(); ++i) {
      if (m_Graphics[i]) m_Graphics[i]->SetColour(own_[i] * colour);
    }
  }
  void OnCreate() override {
    for (const auto& graphic : m_Graphics) own_.push_back(graphic->colour());
  }

 private:
  engine::Colour multiplyColor_{1};
  std::vector<engine::Colour> own_;
};

}  // namespace ui
