#include "field/meshes/map_colours.h"

#include <cstdint>

namespace field {
namespace {

glm::vec4 Colour(std::uint32_t rgb) {
  return {(rgb >> 16 & 0xff) / 255.f, (rgb >> 8 & 0xff) / 255.f, (rgb & 0xff) / 255.f, 1};
}

MapColorSetting Scale(std::uint32_t nothing, std::uint32_t first, std::uint32_t tenth, std::uint32_t half,
                      std::uint32_t full, std::uint32_t edge, std::uint32_t unknown) {
  return {{{0, Colour(nothing)},
           {kLeastShare, Colour(first)},
           {.1f, Colour(tenth)},
           {.5f, Colour(half)},
           {1, Colour(full)}},
          Colour(edge),
          Colour(unknown)};
}

// Each step is darker than the one before by day, and brighter by night, so that the scale also reads without
// its hues.
MapColours Colours(std::uint32_t edgeByDay, std::uint32_t edgeByNight) {
  return {Scale(0xf7f1e0, 0xc2e4a8, 0x97d08c, 0x6dbc74, 0x4daa62, edgeByDay, 0xe4e2d8),
          Scale(0x43548e, 0xa992c8, 0xcc9da0, 0xe4b06f, 0xf7c564, edgeByNight, 0x50609a)};
}

}  // namespace

const MapColours_Section kSectionColors{Colours(0xffffff, 0x93a8de), .1f};
const MapColours kRegionColors = Colours(0x8c8467, 0x93a8de);

}  // namespace field
