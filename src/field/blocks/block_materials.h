#pragma once

#include <glm/vec4.hpp>
#include <memory>

#include "engine/render/material.h"

namespace engine {
class Renderer;
}

namespace App::Field::Maps {

// The shaders that blocks are drawn with; once, after the renderer was made.
void AddBlockShaders(engine::Renderer& renderer);

// What all city blocks share of their look. Owned by the BlockResourceManager.
struct BlockMaterials {
  BlockMaterials();

  // Painted ground, as it is and while the ring of a fresh paint grows over it; in the second place for
  // remote painting.
  std::shared_ptr<engine::Material> ground[2], groundAnimation[2];
  std::shared_ptr<engine::Material> outline, selected, prop, aurora;

  // The tint of the time of day, on grounds and props.
  void SetEnvironment(const glm::vec4& colour);
};

}  // namespace App::Field::Maps
