#pragma once

#include <array>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <optional>

#include "engine/render/material.h"
#include "field/look/ground_atlas.h"

namespace engine {
class Renderer;
}

namespace field {

// Adds the shaders that draw blocks. Called once, after the renderer has been created.
void AddBlockShaders(engine::Renderer& renderer);

// Part of the fragment shader of everything that may hide the player's figure. GivesWay(vec4(gl_Position.xyw,
// height)) tells whether a pixel is left out; at height 0, none is, and the more of all pixels, the more a
// height is below 0. Unlike blending, leaving out single pixels works for props that are drawn in any order.
extern const char* const kPlayerWindow;

// The materials that all city blocks share. Owned by the BlockResourceManager.
struct BlockMaterials {
  BlockMaterials();

  // Materials for painted ground: plain, and while the ring of a fresh paint grows over it. Index 1 is for
  // remote painting.
  std::shared_ptr<engine::Material> ground[2], groundAnimation[2];
  std::array<glm::vec3, kGroundPatterns> means{};  // colours of painted grounds, seen from afar
  std::shared_ptr<engine::Material> outline, selected, prop, aurora;
  std::shared_ptr<engine::Material> thing;         // for props that are seen from afar or have a _Color
  std::shared_ptr<engine::Material> distantThing;  // for flat pictures of distant things

  // Sets the tint of grounds and props, and that of selected blocks, for the time of day.
  void SetEnvironment(const glm::vec4& colour, const glm::vec4& selection);
  // Sets the finer picture of the grounds for a very near camera. Null removes it.
  void ShowFine(const std::shared_ptr<engine::Texture>& fineGrounds);
  // Opens a window in the props that hide the player's figure: those in front of `depth` become see-through
  // within an ellipse. It is given by its middle, half its width and half its height, in screen coordinates
  // from -1 to 1; a size of 0 closes the window.
  void SetWindow(const glm::vec4& ellipse, float depth);
  std::optional<glm::vec3> player;  // position of the figure in the window
};

}  // namespace field
