#include "ui/gestures/viewport.h"

#include "engine/render/screen.h"

namespace ui {

void Viewport::Setup(engine::Canvas& canvas, engine::Object& topLeft, engine::Object& bottomRight) {
  m_Canvas = canvas;
  m_TopLeft = topLeft;
  m_BottomRight = bottomRight;
  Setup();
}

void Viewport::Setup() {
  const engine::Camera* seenBy = m_Canvas->eventCamera();
  const auto onScreen = [seenBy](const engine::Object& corner) {
    const glm::vec3 place = seenBy != nullptr ? seenBy->WorldToScreen(corner.position()) : corner.position();
    return glm::vec2(place) / glm::vec2(engine::Screen::size());
  };
  const glm::vec2 topLeft = onScreen(*m_TopLeft), bottomRight = onScreen(*m_BottomRight);
  engine::Camera& camera = *object().Get<engine::Camera>();
  camera.viewport = {topLeft.x, bottomRight.y, bottomRight.x - topLeft.x, topLeft.y - bottomRight.y};
  camera.orthographicSize = m_FullSize * camera.viewport.w;
}

void Viewport::OnStart() {
  if (!m_Canvas) m_Canvas = object().GetInParents<engine::Canvas>();
}

void Viewport::OnLateUpdate() {
  if (m_Debug && m_Canvas && m_TopLeft && m_BottomRight) Setup();
}

}  // namespace ui
