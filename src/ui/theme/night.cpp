#include "ui/theme/night.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/canvas/image.h"
#include "ui/theme/look.h"

namespace ui::theme {

using engine::Colour;

namespace {

// Green is as light as the white words on it allow. Shadows shine, as the sea is as dark as the paper. Ink
// lies over what is pressed.
constexpr struct {
  Colour byDay, byNight;
} kAreas[] = {{kPaper, Rgb(0x1F2A52)}, {kPaperDeep, Rgb(0x2A3562)}, {kLine, Rgb(0x121A3C)},
              {kWater, Rgb(0x2B5C84)}, {kPrimary, Rgb(0x28855F)},   {kShade, Rgb(0xA9BBFF, 2)},
              {kInk, Rgb(0xF1F3FF)}};

constexpr float kTurn = .65f;  // the share at which black and white stand out from paper alike

}  // namespace

// Areas in other colours stay: their words are white by day, too.
Colour ByNight(const engine::Graphic& graphic, const Colour& byDay, float share) {
  const glm::vec3 seen(byDay);
  const auto* image = dynamic_cast<const engine::Image*>(&graphic);
  // White shapes have their colour from a tint: they are gauges, and signs.
  if (image != nullptr && image->type() == engine::Image::Type::Sliced && image->colour() != Colour(1)) {
    const glm::vec3 own(image->colour());
    const auto* area = std::ranges::find(kAreas, own, [](const auto& area) { return glm::vec3(area.byDay); });
    if (area == std::end(kAreas)) return byDay;
    const glm::vec3 pressed = (own - seen) / 2.f;  // darker by day, lighter by night
    return glm::mix(byDay, Colour(glm::vec3(area->byNight) + pressed, byDay.a * area->byNight.a), share);
  }
  constexpr float kWhite = .75f;
  const auto [darkest, lightest] = std::minmax({seen.r, seen.g, seen.b});
  if (darkest > kWhite) return byDay;
  // While the paper gets dark, words get black, and white once that stands out more: they can always be read.
  if (share < kTurn) return {seen * (1 - share / kTurn), byDay.a};
  const float lift = std::max(0.f, 1 - darkest - lightest);  // makes it as light as it is dark
  const glm::vec3 light = glm::mix(seen + lift, glm::vec3(1), .45f);
  return {glm::mix(glm::vec3(1), light, (share - kTurn) / (1 - kTurn)), byDay.a};
}

}  // namespace ui::theme
