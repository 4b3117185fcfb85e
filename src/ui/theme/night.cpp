#include "ui/theme/night.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "ui/theme/look.h"

namespace ui::theme {

using engine::Colour;
using glm::vec3;

namespace {

constexpr Colour kNavy = Rgb(0x192856);       // white paper by night
constexpr Colour kGlow = Rgb(0x7F96E8);       // replaces shadows, which nobody would see in the dark
constexpr Colour kMoonlight = Rgb(0xB0B8D6);  // the light on pictures

// Share of the night at which each paper is as far from black as from white.
constexpr float kTurn = .65f;

float Lightness(const Colour& colour) { return glm::dot(vec3(colour), vec3(.21f, .72f, .07f)); }
Colour WithLightness(const Colour& colour, const vec3& lightness) {
  return {lightness + vec3(colour) - Lightness(colour), colour.a};
}

// Light grounds become dark: the lighter by day, the darker by night, so that all of them have the same
// lightness at kTurn. Dark grounds carry light ink, and only become a little lighter than the paper around
// them.
Colour GroundByNight(const Colour& byDay) {
  constexpr float kRaised = .05f, kSlope = (1 - kTurn) / kTurn;
  const float light = Lightness(byDay);
  return WithLightness(byDay, glm::min(vec3(light + kRaised), vec3(kNavy) + kSlope * (1 - light)));
}

// Dark ink becomes light. It turns black while the paper darkens, and white as soon as that has more
// contrast.
Colour InkAt(float share, const Colour& byDay) {
  const float light = Lightness(byDay), byNight = 1 - .7f * light;
  if (light >= byNight) return byDay;
  if (share < kTurn) return {vec3(byDay) * (1 - share / kTurn), byDay.a};
  const float since = (share - kTurn) / (1 - kTurn);
  return glm::mix(Colour(vec3(1), byDay.a), WithLightness(byDay, vec3(byNight)), since);
}

}  // namespace

Colour ByNight(engine::Graphic::Role role, const Colour& byDay, float share) {
  using enum engine::Graphic::Role;
  switch (role) {
    case Ground:
      return glm::mix(byDay, GroundByNight(byDay), share);
    case Ink:
      return InkAt(share, byDay);
    case Shadow:
      return glm::mix(byDay, Colour(vec3(kGlow), byDay.a), share);
    case Picture:
      return glm::mix(byDay, byDay * kMoonlight, share);
    case Photo:
      break;
  }
  return byDay;
}

}  // namespace ui::theme
