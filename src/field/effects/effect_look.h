#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/render/ribbon.h"

namespace field {

// Returns the part of the effects' texture that contains a shape: left, lower, right, upper. The shapes are
// "spot", "star", "ring", "petal", "leaf", "puff", "paper" and "ray". They are drawn by code into one
// texture, so that all effects with the same material need only one draw call.
std::optional<glm::vec4> FindShape(std::string_view name);

// Returns the material for white shapes, which the colours of the vertices tint. With `glow`, the shapes are
// added to the picture as light; otherwise they cover it.
const std::shared_ptr<const engine::Material>& EffectMaterial(bool glow);

// Adds a light that flies: a round head with this size and colour, and behind it a tail, whose last point is
// the place of the head. Both face the camera. The mesh is for EffectMaterial.
void AddFlyingLight(engine::Mesh& mesh, const engine::Camera& camera,
                    std::span<const engine::RibbonPoint> tail, float size, const glm::vec4& colour);

}  // namespace field
