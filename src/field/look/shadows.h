#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/material.h"
#include "field/meshes/props.h"

namespace field {

// A soft dark spot on the ground, without which a thing would seem to float. All shadows in sight need only
// one draw call.
struct Shadow {
  glm::vec3 place{0};
  float radius;
};
// Returns the shadows in as few meshes as possible.
std::vector<std::shared_ptr<engine::Mesh>> ShadowMeshes(std::span<const Shadow> shadows);
std::shared_ptr<engine::Mesh> ShadowMesh(float radius);
// Returns the material for shadows on the flat ground of the map or, with `onSolids`, on a solid floor or in
// the player's circle.
const std::shared_ptr<const engine::Material>& ShadowMaterial(bool onSolids = false);

// Returns the radius of a model's shadow, or 0 for a model that hovers.
float ShadowRadius(const PropMesh& model);

}  // namespace field
