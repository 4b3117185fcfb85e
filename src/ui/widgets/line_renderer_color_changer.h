#pragma once

#include <vector>

#include "engine/render/ribbon.h"

namespace ui {

// Leads the line on its object through a round of colours, each flowing into the next.
class LineRendererColorChanger : public engine::Component {
 public:
  // -- Set by the template
  float m_Interval = 1;  // seconds from one colour to the next
  std::vector<glm::vec4> m_Colors;

  void OnCreate() override { lineRenderer_ = object().Get<engine::LineView>(); }
  void OnUpdate() override;

 private:
  engine::Ref<engine::LineView> lineRenderer_;
  float deltaTime_ = 0;  // since the present colour began
  std::size_t index_ = 0;
};

}  // namespace ui
