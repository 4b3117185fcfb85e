#include "field/regions/quarter_look.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <glm/common.hpp>
#include <glm/vec3.hpp>

#include "field/meshes/map_utilities.h"

namespace field {

namespace {

constexpr float kAllLitFrom = 1 / 3.f;
constexpr glm::vec4 kUnbegunByDay(.84f, .78f, .64f, .9f);  // white wouldn't be visible on bare land
constexpr float kBrighter = .022f, kWarmer = .013f;        // largest change of a quarter's colour

// Returns a number from -1 to 1, which depends on eight bits of `name`.
float Draw(std::size_t name, int from) { return static_cast<float>(name >> from & 255) / 127.5f - 1; }

}  // namespace

QuarterLook LookOfQuarter(std::string_view id, float share, float night) {
  const auto mix = [&](const glm::vec4& day, const glm::vec4& dark) { return glm::mix(day, dark, night); };
  const SectionColours& colours = kSectionColors;
  const glm::vec4 ground = mix(MapUtilities::CalcAreaColor(colours.day, share, true),
                               MapUtilities::CalcAreaColor(colours.night, share, true));
  const std::size_t name = std::hash<std::string_view>()(id);
  const float warmer = kWarmer * Draw(name, 8);
  const glm::vec3 tone = (1 + kBrighter * Draw(name, 0)) * glm::vec3(1 + warmer, 1, 1 - warmer);
  const float lit = std::sqrt(std::min(1.f, share / kAllLitFrom));
  return {glm::min(ground * glm::vec4(tone, 1), 1.f),
          mix(share > 0 ? colours.day.edgeColor : kUnbegunByDay,
              glm::mix(colours.night.edgeColor, colours.litStreet, lit)),
          lit * night};
}

}  // namespace field
