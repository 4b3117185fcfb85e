#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/render/material.h"
#include "field/meshes/props.h"

namespace field {

// Soft dark spots on the ground, so that things stand there. However many are in sight, they are one draw.
struct Shadow {
  glm::vec3 place{0};
  float radius;
};
// The shadows in as few meshes as that takes.
std::vector<std::shared_ptr<engine::Mesh>> ShadowMeshes(std::span<const Shadow> shadows);
std::shared_ptr<engine::Mesh> ShadowMesh(float radius);
// The ground of the map is flat; a figure may also stand on a solid floor, or in the player's circle.
const std::shared_ptr<const engine::Material>& ShadowMaterial(bool onSolids = false);

// How wide the spot under a model is; 0 for one that hovers.
float ShadowRadius(const PropMesh& model);

}  // namespace field
