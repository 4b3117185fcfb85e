#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/render/material.h"

namespace field {

// The pictures that particles are made of, drawn by code into one texture, so that all effects of a kind of
// light go into one draw: "spot", "star", "ring", "petal", "leaf", "puff", "paper", "ray".
// Gives the picture's part of the texture: left, lower, right, upper.
std::optional<glm::vec4> FindShape(std::string_view name);

// White pictures for the colours of vertices: laid over what is there, or added to it as light.
const std::shared_ptr<const engine::Material>& EffectMaterial(bool glow);

}  // namespace field
