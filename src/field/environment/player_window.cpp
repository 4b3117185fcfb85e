#include "field/environment/player_window.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "field/blocks/block_resource_manager.h"

namespace field {

using glm::vec3;

std::optional<glm::vec4> WindowAround(const engine::Camera& camera, const vec3& player) {
  const float ahead = camera.WorldToViewport(player).z;
  if (ahead < 1) return std::nullopt;
  // At distances below kNear, the see-through window shrinks with the distance. Far away, it becomes a
  // circle.
  constexpr float kNear = 40;
  const float nearness = ahead < kNear ? std::max(.4f, ahead / kNear) : 1;
  const float depth = std::max(ahead, kNear);
  const float upright = std::clamp((300 - depth) / 100, 0.f, 1.f);

  const vec3 eye = camera.object().position();
  const vec3 over = eye + glm::normalize(player - eye + vec3(0, 5 * nearness + 5, 0)) * depth;
  const vec3 middle = (over + player) / 2.f;
  const float width = nearness * (150 / depth + 7);
  const float height = std::hypot(width, upright * glm::distance(over, player) / 2);
  const float size = 1.2f * (1.4f + .6f * std::clamp((depth - 50) / 50, 0.f, 1.f));

  const vec3 at = camera.WorldToViewport(middle);
  const float unit = 1 / (at.z * std::tan(glm::radians(camera.fieldOfView) / 2));
  return glm::vec4(at.x * 2 - 1, at.y * 2 - 1, width * size * unit / camera.aspectRatio(),
                   height * size * unit);
}

void SetPlayerPosition(const std::optional<vec3>& player) {
  const auto* resources = BlockResourceManager::instance();
  const auto* camera = engine::Camera::Main();
  if (resources == nullptr) return;
  const auto window = player && camera != nullptr ? WindowAround(*camera, *player) : std::nullopt;
  resources->materials().player = player;
  resources->materials().SetWindow(window.value_or(glm::vec4(0)),
                                   window ? camera->WorldToViewport(*player).z : 0);
}

}  // namespace field
