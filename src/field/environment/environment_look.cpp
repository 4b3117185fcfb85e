#include "field/environment/environment_look.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/scene/maths.h"
#include "tiles/open_water.h"
#include "ui/theme/look.h"

namespace field {

namespace {

using ui::theme::Rgb;

// The day is warm and bright. The night is blue, and dark enough that lamps stand out. At night, only painted
// areas have warm colours, but a lawn still differs from a field.
const EnvironmentLook kDay{.blocks = {.ground = Rgb(0xFFFFFF),
                                      .edge = Rgb(0xEB8500),  // outline of a block that waits for a tap
                                      .paintedEdge = Rgb(0x1F7A50),
                                      .harvestedEdge = Rgb(0xFFFFFF),
                                      .kerb = Rgb(0xFFFFFF),
                                      .selection = Rgb(0xFFFFFF)},
                           .map = Rgb(0xFFFFFF),
                           .below = Rgb(0xFFFFFF) * 1.035f,                // as bright as regions
                           .sea = Rgb(0x7DBEDB) / Rgb(tiles::kOpenWater),  // as on the title screen
                           .shores = Rgb(0),
                           .lamps = 0,
                           .ambient = {.67f, .67f, .71f},
                           .sun = {.5f, .49f, .44f},
                           .sky = Rgb(0xC7E0F5),
                           .fog = Rgb(0xD6E8F4),
                           .softness = .5f};
const EnvironmentLook kNight{.blocks = {.ground = Rgb(0x98A0BC),
                                        .edge = Rgb(0xFFD27A),
                                        .paintedEdge = Rgb(0xC79A63),
                                        .harvestedEdge = Rgb(0xA0989C),
                                        .kerb = Rgb(0x8A8FA4),
                                        .selection = Rgb(0xE4C0BC)},  // as warm as the lamps
                             .map = Rgb(0x62667C),
                             .below = Rgb(0x1C1F3D),
                             .sea = Rgb(0x141F45) / Rgb(tiles::kOpenWater),
                             .shores = Rgb(0x5078FF),
                             .lamps = 1,
                             .ambient = {.74f, .78f, .94f},
                             .sun = {.32f, .34f, .42f},
                             .sky = Rgb(0x27345C),
                             .fog = Rgb(0x3A4A78)};

}  // namespace

glm::vec4 EnvironmentLook::LandFrom(float mapLevel) const {
  constexpr float kBelow = 15;  // map level at which the colour below is complete
  return glm::mix(map, below, std::clamp(kBelow + 1 - mapLevel, 0.f, 1.f));
}

EnvironmentLook LookOf(bool night, bool remoteMode) {
  EnvironmentLook look = night ? kNight : kDay;
  // The drawn map becomes less prominent, because it can't be painted from afar.
  if (remoteMode) look.map *= glm::vec4(.86f, .9f, .96f, 1);
  if (remoteMode && night) {
    look.blocks.ground = Rgb(0x7A9CB4);  // blue-green, like quarters when zoomed out
    look.blocks.selection = kDay.blocks.selection;
  }
  return look;
}

EnvironmentLook Mix(const EnvironmentLook& from, const EnvironmentLook& to, float t) {
  using engine::Lerp;
  return {.blocks = {.ground = Lerp(from.blocks.ground, to.blocks.ground, t),
                     .edge = Lerp(from.blocks.edge, to.blocks.edge, t),
                     .paintedEdge = Lerp(from.blocks.paintedEdge, to.blocks.paintedEdge, t),
                     .harvestedEdge = Lerp(from.blocks.harvestedEdge, to.blocks.harvestedEdge, t),
                     .kerb = Lerp(from.blocks.kerb, to.blocks.kerb, t),
                     .selection = Lerp(from.blocks.selection, to.blocks.selection, t)},
          .map = Lerp(from.map, to.map, t),
          .below = Lerp(from.below, to.below, t),
          .sea = Lerp(from.sea, to.sea, t),
          .shores = Lerp(from.shores, to.shores, t),
          .lamps = Lerp(from.lamps, to.lamps, t),
          .ambient = Lerp(from.ambient, to.ambient, t),
          .sun = Lerp(from.sun, to.sun, t),
          .sky = Lerp(from.sky, to.sky, t),
          .fog = Lerp(from.fog, to.fog, t),
          .softness = Lerp(from.softness, to.softness, t)};
}

}  // namespace field
