#include "ui/theme/night.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/canvas/image.h"
#include "ui/theme/look.h"

namespace ui::theme {

using engine::Colour;

namespace {

constexpr struct {
  Colour byDay, byNight;
} kPapers[] = {{kPaper, Rgb(0x222D57)},
               {kPaperDeep, Rgb(0x303C6E)},
               {kLine, Rgb(0x121A3C)},
               {kWater, Rgb(0x2B5C84)},
               {kInk, Rgb(0xF1F3FF)}};  // over what is pressed

}  // namespace

// Areas in other colours stay: their words are white by day, too.
Colour ByNight(const engine::Graphic& graphic, const Colour& byDay, float share) {
  const glm::vec3 seen(byDay);
  const auto* image = dynamic_cast<const engine::Image*>(&graphic);
  if (image != nullptr && image->type() == engine::Image::Type::Sliced) {
    const glm::vec3 own(image->colour());
    const auto* paper =
        std::ranges::find(kPapers, own, [](const auto& paper) { return glm::vec3(paper.byDay); });
    if (paper == std::end(kPapers)) return byDay;
    const glm::vec3 pressed = (own - seen) / 2.f;  // darker by day, lighter by night
    return {glm::mix(seen, glm::vec3(paper->byNight) + pressed, share), byDay.a};
  }
  const auto [darkest, lightest] = std::minmax({seen.r, seen.g, seen.b});
  const float lift = std::max(0.f, 1 - darkest - lightest);  // makes it as light as it is dark
  const glm::vec3 light = glm::mix(seen + lift, glm::vec3(1), .35f);
  // At dusk the paper comes by their own lightness: there they are quick.
  return {glm::mix(seen, light, glm::smoothstep(.5f, .6f, share)), byDay.a};
}

}  // namespace ui::theme
