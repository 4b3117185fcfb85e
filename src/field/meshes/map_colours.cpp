#include "field/meshes/map_colours.h"

#include <cstdint>
#include <initializer_list>

namespace field {
namespace {

glm::vec4 Colour(std::uint32_t rgb, float alpha = 1) {
  return {(rgb >> 16 & 0xff) / 255.f, (rgb >> 8 & 0xff) / 255.f, (rgb & 0xff) / 255.f, alpha};
}

struct Step {
  float share;
  std::uint32_t rgb;
};
using Scale = std::initializer_list<Step>;

constexpr std::uint32_t kLandByDay = 0xf7f1e0, kHalfByDay = 0x93cd8c, kWholeByDay = 0x4daa62,
                        kLandByNight = 0x41465f, kHalfByNight = 0x8f8a5c, kWholeByNight = 0xe4a74b;

// The colours of regions by their painted share. Each step is darker than the previous one by day, and
// brighter by night, so that the scale is readable without its hues. In the scales for parts of regions,
// small shares already have strong colours.
constexpr Scale kGroundByDay{
    {0, kLandByDay}, {kLeastShare, 0xdcebbd}, {.1f, 0xcde4ae}, {.5f, kHalfByDay}, {1, kWholeByDay}};
constexpr Scale kPartsByDay{{0, kLandByDay}, {kLeastShare, 0xcfe6ae}, {.05f, 0xc1e0a6},
                            {.2f, 0xabd79a}, {.5f, kHalfByDay},       {1, kWholeByDay}};
constexpr Scale kGroundByNight{
    {0, kLandByNight}, {kLeastShare, 0x3d5f66}, {.1f, 0x477168}, {.5f, kHalfByNight}, {1, kWholeByNight}};
constexpr Scale kPartsByNight{{0, kLandByNight}, {kLeastShare, 0x487a7a}, {.05f, 0x52827a},
                              {.2f, 0x5f8a76},   {.5f, kHalfByNight},     {1, kWholeByNight}};
// The colours of towns by night are darker, because bright ground would glare under the lit streets.
constexpr Scale kTownByNight{
    {0, kLandByNight}, {kLeastShare, 0x3b5862}, {.2f, 0x396a68}, {.5f, 0x377768}, {1, 0x3b8c70}};

MapColours Make(const Scale& day, const glm::vec4& edgeByDay, const Scale& night,
                const glm::vec4& edgeByNight) {
  const auto light = [](const Scale& scale, const glm::vec4& edge, std::uint32_t unknown) {
    MapColorSetting setting{{}, edge, Colour(unknown)};
    for (const Step& step : scale) setting.percentAreas.push_back({step.share, Colour(step.rgb)});
    return setting;
  };
  return {light(day, edgeByDay, 0xe4e2d8), light(night, edgeByNight, 0x484d66)};
}

const glm::vec4 kBorderByDay = Colour(0xb7aa86), kBorderByNight = Colour(0x93a8de);

}  // namespace

const SectionColours kSectionColors{
    Make(kPartsByDay, Colour(0xffffff, .7f), kTownByNight, Colour(0x5c6ba8, .5f)), Colour(0xffc76b, .8f)};
const MapColours kTownColors = Make(kGroundByDay, Colour(0x7d7550, .6f), kTownByNight, kBorderByNight);
const MapColours kRegionColors = Make(kGroundByDay, kBorderByDay, kGroundByNight, kBorderByNight);
const MapColours kCountryColors = Make(kGroundByDay, Colour(0xcdbf9a), kGroundByNight, Colour(0x6f86c8));
const MapColours kPartColours = Make(kPartsByDay, kBorderByDay, kPartsByNight, kBorderByNight);

}  // namespace field
