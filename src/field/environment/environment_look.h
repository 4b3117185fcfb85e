#pragma once

#include "field/city/city_block_manager.h"

namespace field {

// All colours of one time of day.
struct EnvironmentLook {
  CityBlockManager::Environment blocks;
  glm::vec4 map{1};     // the drawn map under the blocks
  glm::vec4 below{1};   // the drawn map under regions
  glm::vec4 sea{1};     // the drawn map where regions cover everything but water
  glm::vec4 shores{0};  // glow along the coasts when zoomed out
  float lamps = 0;      // brightness, 0 to 1
  glm::vec3 ambient{1}, sun{1}, sky{1}, fog{1};
  float softness = 0;  // softness of the sun's light

  glm::vec4 MapFrom(float mapLevel) const;   // the drawn map's colour: a mix of map, below and sea
  glm::vec4 LandFrom(float mapLevel) const;  // without sea, for land that regions don't cover yet
};

EnvironmentLook LookOf(bool night, bool remoteMode);
// Returns a mix of two looks: `from` if `t` is 0, `to` if it is 1.
EnvironmentLook Mix(const EnvironmentLook& from, const EnvironmentLook& to, float t);

}  // namespace field
