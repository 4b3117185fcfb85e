#include "ui/gestures/viewport.h"

#include "engine/render/camera.h"
#include "engine/render/screen.h"

namespace ui {

void Viewport::OnLateUpdate() {
  if (!m_Region) return;
  const auto corners = m_Region->corners();
  const glm::vec2 screen = engine::Screen::size(), from = glm::vec2(corners[0]) / screen,
                  to = glm::vec2(corners[2]) / screen;
  engine::Camera& camera = *object().Get<engine::Camera>();
  camera.viewport = {from, to - from};
  camera.orthographicSize = m_FullSize * camera.viewport.w;
}

void Viewport::OnDisable() {
  if (auto* camera = object().Get<engine::Camera>()) camera->viewport = {0, 0, 1, 1};
}

}  // namespace ui
