#include "field/meshes/map_colours.h"

#include <cstdint>

namespace field {
namespace {

glm::vec4 Colour(std::uint32_t rgb) {
  return {(rgb >> 16 & 0xff) / 255.f, (rgb >> 8 & 0xff) / 255.f, (rgb & 0xff) / 255.f, 1};
}

constexpr std::uint32_t kLandByDay = 0xf7f1e0, kHalfByDay = 0x93cd8c, kWholeByDay = 0x4daa62,
                        kLandByNight = 0x2f3d70, kHalfByNight = 0x9b7350, kWholeByNight = 0xe4a74b;

MapColorSetting Light(std::vector<MapColorSetting::PercentArea> shares, std::uint32_t edge,
                      std::uint32_t unknown) {
  return {std::move(shares), Colour(edge), Colour(unknown)};
}

// Each step is darker than the one before by day, and brighter by night, so that the scale also reads without
// its hues.
MapColours Ground() {
  return {Light({{0, Colour(kLandByDay)},
                 {kLeastShare, Colour(0xeeefd2)},
                 {.1f, Colour(0xd3e6b4)},
                 {.5f, Colour(kHalfByDay)},
                 {1, Colour(kWholeByDay)}},
                0x8c8467, 0xe4e2d8),
          Light({{0, Colour(kLandByNight)},
                 {kLeastShare, Colour(0x39447a)},
                 {.1f, Colour(0x5d5470)},
                 {.5f, Colour(kHalfByNight)},
                 {1, Colour(kWholeByNight)}},
                0x93a8de, 0x38446e)};
}

// In between, about as the square root of the share.
MapColours Parts() {
  return {Light({{0, Colour(kLandByDay)},
                 {kLeastShare, Colour(0xcfe6ae)},
                 {.05f, Colour(0xc1e0a6)},
                 {.2f, Colour(0xabd79a)},
                 {.5f, Colour(kHalfByDay)},
                 {1, Colour(kWholeByDay)}},
                0xffffff, 0xe4e2d8),
          Light({{0, Colour(kLandByNight)},
                 {kLeastShare, Colour(0x565178)},
                 {.05f, Colour(0x67596e)},
                 {.2f, Colour(0x7f6560)},
                 {.5f, Colour(kHalfByNight)},
                 {1, Colour(kWholeByNight)}},
                0x93a8de, 0x38446e)};
}

}  // namespace

const MapColours_Section kSectionColors{Parts(), .1f};
const MapColours kRegionColors = Ground();

}  // namespace field
