#include "ui/theme/night.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/canvas/image.h"
#include "ui/theme/look.h"

namespace ui::theme {

using engine::Colour;

namespace {

// The colours of panels, rows, buttons and shadows by day, and what replaces them by night. Shadows become
// pale, because a dark one wouldn't be visible on the dark sea.
constexpr struct {
  Colour byDay, byNight;
} kAreas[] = {{kPaper, Rgb(0x1F2A52)},   {kPaperDeep, Rgb(0x2A3562)}, {kLine, Rgb(0x121A3C)},
              {kPrimary, Rgb(0x28855F)}, {kShade, Rgb(0xA9BBFF, 2)},  {kInk, Rgb(0xF1F3FF)}};

constexpr float kTurn = .65f;  // share of the night at which black and white text have equal contrast

}  // namespace

// Returns the colour that a graphic has by night. `share` is 0 by day and 1 in the middle of the night.
Colour ByNight(const engine::Graphic& graphic, const Colour& byDay, float share) {
  const glm::vec3 seen(byDay);
  const auto* image = dynamic_cast<const engine::Image*>(&graphic);
  // Sliced images are areas, except white ones: these are gauges and signs, which change their colour like
  // text.
  if (image != nullptr && image->type() == engine::Image::Type::Sliced && image->colour() != Colour(1)) {
    const glm::vec3 own(image->colour());
    const auto* area = std::ranges::find(kAreas, own, [](const auto& area) { return glm::vec3(area.byDay); });
    if (area == std::end(kAreas)) return byDay;
    const glm::vec3 pressed = (own - seen) / 2.f;  // pressed buttons are darker by day and lighter by night
    return glm::mix(byDay, Colour(glm::vec3(area->byNight) + pressed, byDay.a * area->byNight.a), share);
  }
  constexpr float kWhite = .75f;
  const auto [darkest, lightest] = std::minmax({seen.r, seen.g, seen.b});
  if (darkest > kWhite) return byDay;
  // Text first turns black while the paper darkens, and then white as soon as that has more contrast, so that
  // it is always readable.
  if (share < kTurn) return {seen * (1 - share / kTurn), byDay.a};
  const float lift = std::max(0.f, 1 - darkest - lightest);  // inverts the lightness
  const glm::vec3 light = glm::mix(seen + lift, glm::vec3(1), .45f);
  return {glm::mix(glm::vec3(1), light, (share - kTurn) / (1 - kTurn)), byDay.a};
}

}  // namespace ui::theme
