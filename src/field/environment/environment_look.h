#pragma once

#include "field/city/city_block_manager.h"

namespace field {

// All colours of one time of day.
struct EnvironmentLook {
  CityBlockManager::Environment blocks;
  glm::vec4 map{1};     // the drawn map under the blocks …
  glm::vec4 below{1};   // … from afar, where regions are seen over it …
  glm::vec4 sea{1};     // … and where they cover all but its water
  glm::vec4 shores{0};  // what shines along the coasts from afar
  float lamps = 0;      // how bright they are
  glm::vec3 ambient{1}, sun{1}, sky{1}, fog{1};
  float softness = 0;  // of the sun

  glm::vec4 MapFrom(float mapLevel) const;  // one of the first three, or between them
};

EnvironmentLook LookOf(bool night, bool remoteMode);
// On the way from one to the other, 0 to 1.
EnvironmentLook Mix(const EnvironmentLook& from, const EnvironmentLook& to, float t);

}  // namespace field
