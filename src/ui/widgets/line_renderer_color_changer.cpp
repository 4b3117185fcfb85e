#include "ui/widgets/line_renderer_color_changer.h"

#include <glm/common.hpp>

#include "engine/scene/engine.h"

namespace ui {

void LineRendererColorChanger::OnUpdate() {
  if (m_Colors.size() < 2 || lineRenderer_ == nullptr || !(m_Interval > 0)) return;
  deltaTime_ += engine::Engine::Current().clock().delta;
  for (; deltaTime_ >= m_Interval; deltaTime_ -= m_Interval) index_ = (index_ + 1) % m_Colors.size();
  lineRenderer_->startColour = lineRenderer_->endColour =
      glm::mix(m_Colors[index_], m_Colors[(index_ + 1) % m_Colors.size()], deltaTime_ / m_Interval);
}

}  // namespace ui
