#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/object.h"

namespace engine {

// A light that shines along its object's forward direction on everything in its layers. Only the first four
// enabled lights are used.
class Light : public Component {
 public:
  glm::vec3 colour{1};
  float intensity = 1;
  float softness = 0;  // how far the light reaches around objects, 0 to 1
  std::uint32_t layers = ~0u;

  void OnEnable() override;
  void OnDisable() override;
};

// The light that comes from everywhere, and the fog of the whole scene.
struct Ambience {
  static Ambience& Current();

  glm::vec3 light{1};
  float fog = 0;  // density, 0 to 1
  glm::vec3 fogColour{1};
  // Distances from the viewpoint. The fog is solid where the scene may end, which would otherwise show as a
  // line across the ground.
  float fogStart = 300, fogEnd = 640;
};

// Returns the enabled lights and the ambience in the form that the renderer needs.
Lighting CurrentLighting();

}  // namespace engine
