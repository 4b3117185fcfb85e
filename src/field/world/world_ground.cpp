#include "field/world/world_ground.h"

#include "engine/canvas/event_system.h"
#include "engine/render/camera.h"

namespace field {

std::optional<glm::vec3> WorldGround::GetWorldPosition(const glm::vec2& screenPosition) {
  const engine::Camera* camera = engine::Camera::Main();
  return camera != nullptr ? engine::GroundPoint(camera->ScreenRay(screenPosition)) : std::nullopt;
}

void WorldGround::OnEnable() {
  engine::EventSystem* events = engine::EventSystem::Find();
  if (events == nullptr) return;
  cast_ = events->AddFieldCast(kCastOrder, [this](glm::vec2 screen) -> std::optional<engine::Hit> {
    const auto position = GetWorldPosition(screen);
    if (!position) return std::nullopt;
    return engine::Hit{.object = object(), .worldPosition = *position};
  });
}

void WorldGround::OnDisable() { cast_ = nullptr; }

void WorldGround::OnPointerClick(engine::PointerEvent& event) {
  if (!event.isPrimary()) return;
  if (const auto position = GetWorldPosition(event.position)) onPointerClick_.Raise(*position);
}

}  // namespace field
