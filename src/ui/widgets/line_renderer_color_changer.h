#pragma once

#include <vector>

#include "engine/render/ribbon.h"

namespace ui {

// Leads the line on its object through a cycle of colours, with smooth transitions.
class LineRendererColorChanger : public engine::Component {
 public:
  // -- Set by the template
  float m_Interval = 1;  // seconds from one colour to the next
  std::vector<glm::vec4> m_Colors;

  void OnCreate() override { lineRenderer_ = object().Get<engine::LineView>(); }
  void OnUpdate() override;

 private:
  engine::Ref<engine::LineView> lineRenderer_;
  float deltaTime_ = 0;  // seconds since the current colour began
  std::size_t index_ = 0;
};

}  // namespace ui
