#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <vector>

namespace field {

// How a region layer shows the paint percentage of its blocks. Colours are red, green, blue, alpha.
struct MapColorSetting {
  struct PercentArea {
    float limit;  // a share from 0 to 1
    glm::vec4 groundColor;
  };
  std::vector<PercentArea> m_PercentAreas;  // limits rise from 0 to 1
  glm::vec4 m_EdgeColor;
  glm::vec4 m_InvalidGroundColor;  // of a block whose percentage is not known
};

// The share for which a region has its colour where less than a percent is painted.
inline constexpr float kLeastShare = .005f;

// By day painted land is a meadow, by night a lamp: the brightest thing on the map, from its first block on.
struct MapColours {
  MapColorSetting day, night;
};
struct MapColours_Section : MapColours {
  float m_vRepeat;  // dashes per unit along the edge
};

extern const MapColours_Section kSectionColors;
// One scale for all that are larger, so that nothing changes its colour where one layer follows the other.
extern const MapColours kRegionColors;

}  // namespace field
