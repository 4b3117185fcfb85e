#pragma once

#include <glm/vec4.hpp>
#include <optional>

#include "engine/render/camera.h"

namespace field {

// Returns the ellipse on the screen in which props become see-through, so that the player's figure is visible
// between trees: its middle, half its width and half its height, from -1 to 1. None while the figure isn't in
// front of the camera.
std::optional<glm::vec4> WindowAround(const engine::Camera& camera, const glm::vec3& player);

// Makes props see-through around the player's position, from this frame on. Without a position, stops this.
void SetPlayerPosition(const std::optional<glm::vec3>& player);

}  // namespace field
