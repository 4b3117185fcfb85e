#include "ui/theme/night.h"

#include <algorithm>
#include <glm/common.hpp>

#include "engine/canvas/image.h"
#include "ui/theme/look.h"

namespace ui::theme {

using engine::Colour;

namespace {

// The colours of panels, rows, buttons and lines by day, and what replaces them by night.
constexpr struct {
  Colour byDay, byNight;
} kAreas[] = {{kPaper, Rgb(0x1F2A52)},   {kPaperDeep, Rgb(0x2A3562)},   {kLine, Rgb(0x121A3C)},
              {kBox, Rgb(0x121A3C)},     {kInk, Rgb(0xF1F3FF)},         {kInkSoft, Rgb(0x6874A4)},
              {kPrimary, Rgb(0x28855F)}, {kPrimaryPale, Rgb(0x183A44)}, {kOnColour, kOnColour}};

// The light of the night on pictures, and on all other pale areas, such as the grounds behind pictures.
constexpr Colour kOnPictures = Rgb(0xB0B8D6), kOnPale = Rgb(0x5A6596);

// What replaces all shadows: they become pale, because a dark one wouldn't be visible on the dark sea.
constexpr Colour kGlow = Rgb(0xA9BBFF, .3f);

constexpr float kTurn = .65f;  // share of the night at which black and white text have equal contrast

// Whether an image is a panel, a button, or another area. All others change like text: icons, and the white
// rings of countdowns, which get their colour from a tint.
bool IsArea(const engine::Image& image) {
  using enum engine::Image::Type;
  if (image.type() == Simple) return !image.sprite() || image.colour() == kLine;
  return image.type() == Sliced || image.colour() != Colour(1);
}

// Returns the colour of an area by night. `colour` is its own by day, and `byDay` is that with its tint.
Colour AreaByNight(const Colour& colour, const Colour& byDay) {
  if (colour == kShade) return byDay;  // still darkens what is behind a window
  const glm::vec3 own(colour == Colour(1) ? byDay : colour), seen(byDay);  // white areas are tinted
  if (own == glm::vec3(kShade)) return {glm::vec3(kGlow), kGlow.a * byDay.a / colour.a};
  const auto* area = std::ranges::find(kAreas, own, [](const auto& area) { return glm::vec3(area.byDay); });
  // Pressed buttons are darker by day and lighter by night.
  if (area != std::end(kAreas)) return {glm::vec3(area->byNight) + (own - seen) / 2.f, byDay.a};
  constexpr float kPale = .6f;
  return std::min({own.r, own.g, own.b}) > kPale ? byDay * kOnPale : byDay;
}

}  // namespace

// Returns the colour that a graphic has by night. `share` is 0 by day and 1 in the middle of the night.
Colour ByNight(const engine::Graphic& graphic, const Colour& byDay, float share) {
  if (dynamic_cast<const engine::RawImage*>(&graphic)) return glm::mix(byDay, byDay * kOnPictures, share);
  const auto* image = dynamic_cast<const engine::Image*>(&graphic);
  if (image != nullptr && IsArea(*image)) return glm::mix(byDay, AreaByNight(image->colour(), byDay), share);
  const glm::vec3 seen(byDay);
  const auto [darkest, lightest] = std::minmax({seen.r, seen.g, seen.b});
  constexpr float kLight = 1.2f;
  if (darkest + lightest > kLight) return byDay;
  // Text first turns black while the paper darkens, and then white as soon as that has more contrast, so that
  // it is always readable.
  if (share < kTurn) return {seen * (1 - share / kTurn), byDay.a};
  const float lift = std::max(0.f, 1 - darkest - lightest);  // inverts the lightness
  const glm::vec3 light = glm::mix(seen + lift, glm::vec3(1), .45f);
  return {glm::mix(glm::vec3(1), light, (share - kTurn) / (1 - kTurn)), byDay.a};
}

}  // namespace ui::theme
