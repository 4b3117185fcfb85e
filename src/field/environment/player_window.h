#pragma once

#include <glm/vec4.hpp>
#include <optional>

#include "engine/render/camera.h"

namespace field {

// The ellipse on the screen in which props give way, so that the player's figure is seen between the trees:
// its middle, half its width and height, from -1 to 1. None while the figure isn't before the camera.
std::optional<glm::vec4> WindowAround(const engine::Camera& camera, const glm::vec3& player);

// Opens the ellipse for this frame and all to come; without a position it closes.
void SetPlayerPosition(const std::optional<glm::vec3>& player);

}  // namespace field
