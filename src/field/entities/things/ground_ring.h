#pragma once

#include "engine/render/drawable.h"
#include "engine/render/renderer.h"

namespace field {

// Once, after the renderer was made.
void AddRingShader(engine::Renderer& renderer);

// A clear rim on the ground, around a faint disc where it is filled: a large one costs as much as the ground
// below it. It is one unit in radius: scale its object.
class GroundRing : public engine::MeshView {
 public:
  GroundRing(const glm::vec4& colour, bool filled);
};

}  // namespace field
