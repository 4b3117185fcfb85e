#include "engine/render/light.h"

#include <algorithm>

namespace engine {

namespace {

std::vector<Light*>& Enabled() {
  static auto& lights = *new std::vector<Light*>;
  return lights;
}

}  // namespace

void Light::OnEnable() { Enabled().push_back(this); }
void Light::OnDisable() { std::erase(Enabled(), this); }

Ambience& Ambience::Current() {
  static Ambience ambience;
  return ambience;
}

Lighting CurrentLighting() {
  const Ambience& ambience = Ambience::Current();
  Lighting lighting;
  lighting.ambient = ambience.light;
  if (ambience.fog) {
    lighting.fogColour = ambience.fogColour;
    lighting.fogStart = ambience.fogStart;
    lighting.fogEnd = ambience.fogEnd;
  }
  const std::size_t count = std::min(Enabled().size(), lighting.sources.size());
  for (std::size_t i = 0; i < count; ++i) {
    const Light& light = *Enabled()[i];
    lighting.sources[i] = {light.object().forward(), light.colour * light.intensity, light.layers};
  }
  return lighting;
}

}  // namespace engine
