#pragma once

#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <vector>

namespace field {

// The colours with which a layer shows the painted shares of its regions, as red, green, blue, alpha.
struct MapColorSetting {
  struct PercentArea {
    float limit;  // a share from 0 to 1
    glm::vec4 groundColor;
  };
  std::vector<PercentArea> percentAreas;  // limits rise from 0 to 1
  glm::vec4 edgeColor;
  glm::vec4 invalidGroundColor;  // colour of a region whose percentage isn't known
};

// A region with less than one percent of paint has the colour of this share.
inline constexpr float kLeastShare = .005f;

// The colours of regions by day and by night. Painted land looks like a meadow by day, and moonlit by night.
// At night, regions that are at least half painted glow.
struct MapColours {
  MapColorSetting day, night;
};
struct SectionColours : MapColours {
  glm::vec4 litStreet;  // the streets around painted quarters by night
};

// The colours of quarters, on their own layer and on the towns that they make up. By night their ground stays
// dark, and the streets around them are lit.
extern const SectionColours kSectionColors;
// The colours of larger regions. Small shares have quiet colours, because the painted parts of these regions
// are drawn too. By night, towns are as dark as their quarters. The borders of the whole country are as soft
// as on the title screen.
extern const MapColours kTownColors, kRegionColors, kCountryColors;
// The colours of painted prefectures on the map of the country. Even a small painted share is visible.
extern const MapColours kPartColours;

}  // namespace field
