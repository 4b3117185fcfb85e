#include "ui/gestures/viewport.h"

#include "engine/render/screen.h"

namespace ui {

void Viewport::OnLateUpdate() {
  if (!m_Region) return;
  const engine::Camera* seenBy = m_Region->canvas()->eventCamera();
  const auto onScreen = [seenBy](const glm::vec3& corner) {
    const glm::vec3 place = seenBy != nullptr ? seenBy->WorldToScreen(corner) : corner;
    return glm::vec2(place) / glm::vec2(engine::Screen::size());
  };
  const auto corners = m_Region->corners();
  const glm::vec2 from = onScreen(corners[0]), to = onScreen(corners[2]);
  engine::Camera& camera = *object().Get<engine::Camera>();
  camera.viewport = {from, to - from};
  camera.orthographicSize = m_FullSize * camera.viewport.w;
}

void Viewport::OnDisable() {
  if (auto* camera = object().Get<engine::Camera>()) camera->viewport = {0, 0, 1, 1};
}

}  // namespace ui
