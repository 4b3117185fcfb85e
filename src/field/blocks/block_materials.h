#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <optional>

#include "engine/render/material.h"

namespace engine {
class Renderer;
}

namespace field {

// The shaders that blocks are drawn with; once, after the renderer was made.
void AddBlockShaders(engine::Renderer& renderer);

// For the fragments of what may stand before the player's figure: GivesWay(vec4(gl_Position.xyw, height))
// says whether this pixel is left out. Single pixels, instead of blending: props hide each other in any
// order.
extern const char* const kPlayerWindow;

// What all city blocks share of their look. Owned by the BlockResourceManager.
struct BlockMaterials {
  BlockMaterials();

  // Painted ground, as it is and while the ring of a fresh paint grows over it; in the second place for
  // remote painting.
  std::shared_ptr<engine::Material> ground[2], groundAnimation[2];
  std::shared_ptr<engine::Material> outline, selected, prop, aurora;
  std::shared_ptr<engine::Material> thing;         // a prop with a _Color of its own
  std::shared_ptr<engine::Material> distantThing;  // a picture of it, down the road

  // The tint of the time of day, on grounds and props.
  void SetEnvironment(const glm::vec4& colour);
  // The finer picture of the grounds that is shown from very near; none: without.
  void ShowFine(const std::shared_ptr<engine::Texture>& fineGrounds);
  // Props that aren't behind the depth are seen through within an ellipse on the screen, which goes from -1
  // to 1: its middle, and half its width and height; 0 for none.
  void SetWindow(const glm::vec4& ellipse, float depth);
  std::optional<glm::vec3> player;  // who is seen there
};

}  // namespace field
