#include "ui/widgets/line_renderer_color_changer.h"

#include <glm/common.hpp>

#include "engine/scene/engine.h"

namespace ui {

// A single colour, or an interval that would never pass, leaves the line as it is.
void LineRendererColorChanger::OnUpdate() {
  if (m_Colors.size() < 2 || m_LineRenderer == nullptr || !(m_Interval > 0)) return;
  m_DeltaTime += engine::Engine::Current().clock().delta;
  for (; m_DeltaTime >= m_Interval; m_DeltaTime -= m_Interval) m_Index = (m_Index + 1) % m_Colors.size();
  m_LineRenderer->startColour = m_LineRenderer->endColour =
      glm::mix(m_Colors[m_Index], m_Colors[(m_Index + 1) % m_Colors.size()], m_DeltaTime / m_Interval);
}

}  // namespace ui
