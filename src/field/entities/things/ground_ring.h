#pragma once

#include "engine/render/drawable.h"
#include "engine/render/renderer.h"

namespace App::Field::Maps {

// Once, after the renderer was made.
void AddRingShader(engine::Renderer& renderer);

// A faint disc with a clear rim on the ground. It is one unit in radius: scale its object.
class GroundRing : public engine::MeshView {
 public:
  explicit GroundRing(const glm::vec4& colour);
};

}  // namespace App::Field::Maps
