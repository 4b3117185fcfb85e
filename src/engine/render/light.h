#pragma once

#include "engine/render/renderer.h"
#include "engine/scene/object.h"

namespace engine {

// Shines along the forward direction of its object on everything in its layers. Only the first four count.
class Light : public Component {
 public:
  glm::vec3 colour{1};
  float intensity = 1;
  float softness = 0;  // how far it reaches around things, 0 to 1
  std::uint32_t layers = ~0u;

  void OnEnable() override;
  void OnDisable() override;
};

// The light that comes from everywhere, and the fog of the whole scene.
struct Ambience {
  static Ambience& Current();

  glm::vec3 light{1};
  bool fog = false;
  glm::vec3 fogColour{1};
  float fogStart = 300, fogEnd = 1200;
};

// Sun and ambience together, as the renderer takes them.
Lighting CurrentLighting();

}  // namespace engine
