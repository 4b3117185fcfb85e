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
  std::vector<PercentArea> percentAreas;  // limits rise from 0 to 1
  glm::vec4 edgeColor;
  glm::vec4 invalidGroundColor;  // of a block whose percentage is not known
};

// The share for which a region has its colour where less than a percent is painted.
inline constexpr float kLeastShare = .005f;

// By day painted land is a meadow; by night it lies in moonlight, and what is half painted begins to glow.
struct MapColours {
  MapColorSetting day, night;
};
struct SectionColours : MapColours {
  glm::vec4 litStreet;  // by night, around what is painted
};

// The colours of quarters, on their own layer and on the towns that they make up. By night their ground stays
// dark, and the streets around them are lit.
extern const SectionColours kSectionColors;
// Those of larger regions, which begin quietly: what is painted of them shows by itself. Towns are as dark as
// their quarters, and the borders of the whole country as soft as on the title.
extern const MapColours kTownColors, kRegionColors, kCountryColors;
// Those of prefectures that lie on the whole country. A little of them is seen at once.
extern const MapColours kPartColours;

}  // namespace field
