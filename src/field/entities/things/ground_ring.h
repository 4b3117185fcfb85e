#pragma once

#include "engine/render/drawable.h"
#include "engine/render/renderer.h"

namespace field {

// Adds the shader of the rings. Called once, after the renderer has been created.
void AddRingShader(engine::Renderer& renderer);

// A ring on the ground with a clear rim and, if `filled`, a faint disc inside. Drawing a large disc is as
// expensive as drawing the ground below it. The radius is one unit; the object's scale changes it.
class GroundRing : public engine::MeshView {
 public:
  GroundRing(const glm::vec4& colour, bool filled);
};

}  // namespace field
