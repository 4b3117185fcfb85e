#include "field/meshes/map_colours.h"

#include <cstdint>
#include <glm/common.hpp>

namespace field {
namespace {

glm::vec4 Colour(std::uint32_t rgb, float alpha = 1) {
  return {(rgb >> 16 & 0xff) / 255.f, (rgb >> 8 & 0xff) / 255.f, (rgb & 0xff) / 255.f, alpha};
}

// From the paper of an untouched map to the layer's own full colour. Each step is darker than the one before,
// so that the scale also reads without its hues. The first painted block takes it a good way to the middle,
// or the region would be lost among the others at night. None is a blue, which is the sea's.
MapColorSetting Scale(std::uint32_t half, std::uint32_t full, std::uint32_t edge) {
  constexpr float kFirst = .4f, kFew = .55f;
  const glm::vec4 nothing = Colour(0xefe9da), middle = Colour(half);
  return {{{0, nothing},
           {kLeastShare, glm::mix(nothing, middle, kFirst)},
           {.05f, glm::mix(nothing, middle, kFew)},
           {.5f, middle},
           {1, Colour(full)}},
          Colour(edge),
          Colour(0xd9d9d6)};
}

}  // namespace

const MapColorSetting_Section kSectionColors{Scale(0x9fcf8b, 0x3f9a6b, 0xffffff), 0, 1, .1f};
const MapColorSetting kMunicipalityColors = Scale(0x86c5b4, 0x2b8a8f, 0x5b6b66);
const MapColorSetting kPrefectureColors = Scale(0xb3cf7a, 0x6f9430, 0x59654c);
const MapColorSetting kCountryColors = Scale(0xe8c06a, 0xb9802a, 0x6b5c48);

}  // namespace field
