#pragma once

#include "field/city/city_block_manager.h"

namespace field {

// All colours of one time of day.
struct EnvironmentLook {
  CityBlockManager::Environment blocks;
  glm::vec4 map{1};     // the drawn map's land under the blocks
  glm::vec4 below{1};   // the same under regions
  glm::vec4 sea{1};     // the drawn map's water
  glm::vec4 shores{0};  // glow along the coasts when zoomed out
  float lamps = 0;      // brightness, 0 to 1
  glm::vec3 ambient{1}, sun{1}, sky{1}, fog{1};
  float softness = 0;  // softness of the sun's light

  glm::vec4 LandFrom(float mapLevel) const;  // the colour of the drawn map's land: a mix of map and below
};

EnvironmentLook LookOf(bool night, bool remoteMode);
// Returns a mix of two looks: `from` if `t` is 0, `to` if it is 1.
EnvironmentLook Mix(const EnvironmentLook& from, const EnvironmentLook& to, float t);

}  // namespace field
