#include "engine/render/light.h"

#include <algorithm>

namespace engine {

namespace {

std::vector<Light*>& EnabledLights() {
  static auto& lights = *new std::vector<Light*>;
  return lights;
}

}  // namespace

void Light::OnEnable() { EnabledLights().push_back(this); }
void Light::OnDisable() { std::erase(EnabledLights(), this); }

Ambience& Ambience::Current() {
  static Ambience ambience;
  return ambience;
}

Lighting CurrentLighting() {
  const Ambience& ambience = Ambience::Current();
  Lighting lighting;
  lighting.ambient = ambience.light;
  lighting.fogColour = ambience.fogColour;
  lighting.fogDensity = ambience.fog;
  lighting.fogStart = ambience.fogStart;
  lighting.fogEnd = ambience.fogEnd;
  const std::size_t count = std::min(EnabledLights().size(), lighting.sources.size());
  for (std::size_t i = 0; i < count; ++i) {
    const Light& light = *EnabledLights()[i];
    lighting.sources[i] = {light.object().forward(), light.colour * light.intensity, light.layers,
                           light.softness};
  }
  return lighting;
}

}  // namespace engine
