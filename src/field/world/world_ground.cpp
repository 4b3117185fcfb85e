#include "field/world/world_ground.h"

#include <glm/gtx/norm.hpp>

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"

namespace App::Field::Maps {

std::optional<glm::vec3> WorldGround::GetWorldPosition(const glm::vec2& screenPosition) {
  const engine::Camera* camera = engine::Camera::Main();
  return camera != nullptr ? engine::GroundPoint(camera->ScreenRay(screenPosition)) : std::nullopt;
}

void WorldGround::OnEnable() {
  engine::EventSystem* events = engine::EventSystem::Find();
  if (events == nullptr) return;
  m_Cast = events->AddFieldCast(kCastOrder, [this](glm::vec2 screen) -> std::optional<engine::Hit> {
    const auto position = GetWorldPosition(screen);
    if (!position) return std::nullopt;
    return engine::Hit{.object = object(), .camera = engine::Camera::Main(), .worldPosition = *position};
  });
}

void WorldGround::OnDisable() { m_Cast = nullptr; }

// A drag may end over something else, without a click here.
void WorldGround::OnPointerDown(engine::PointerEvent& event) {
  if (event.isPrimary()) m_Drag = false;
}

void WorldGround::OnDrag(engine::PointerEvent& event) {
  if (!event.isPrimary()) return;
  m_Drag |=
      glm::distance2(event.position, event.pressPosition) >= DragDistanceThreshold * DragDistanceThreshold;
}

void WorldGround::OnPointerClick(engine::PointerEvent& event) {
  if (!event.isPrimary() || std::exchange(m_Drag, false)) return;
  if (const auto position = GetWorldPosition(event.position)) m_OnPointerClick.Raise(*position);
}

}  // namespace App::Field::Maps
