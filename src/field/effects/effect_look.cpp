#include "field/effects/effect_look.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>

#include "engine/render/camera.h"
#include "engine/render/texture.h"

namespace field {

using glm::vec2;

namespace {

constexpr int kCell = 64, kColumns = 4, kRows = 2;

float Smooth(float from, float to, float x) {
  const float t = std::clamp((x - from) / (to - from), 0.f, 1.f);
  return t * t * (3 - 2 * t);
}
// Returns the coverage of a lens at a point. A lens is the overlap of two circles, pointed at both ends.
float Lens(vec2 p, float width) {
  const float radius = (1 + width * width) / (2 * width);
  const float inside = radius - glm::length(vec2(std::abs(p.x) + radius - width, p.y));
  return Smooth(0, .12f, inside);
}

// A shape, with its coverage at points from (-1, -1) to (1, 1).
struct Shape {
  std::string_view name;
  float (*alpha)(vec2 p);
};
constexpr Shape kShapes[] = {
    {"spot", [](vec2 p) { return std::pow(std::max(0.f, 1 - glm::length(p)), 1.5f); }},
    {"star",
     [](vec2 p) {
       const float cross = .05f / (std::abs(p.x * p.y) + .05f), out = std::max(0.f, 1 - glm::length(p));
       return std::min(1.f, cross * out * out * 1.6f);
     }},
    {"ring",
     [](vec2 p) {
       const float out = glm::length(p);
       return Smooth(.55f, .9f, out) * (1 - Smooth(.92f, .99f, out));
     }},
    {"petal",
     [](vec2 p) {
       const float notch = Smooth(.02f, .12f, glm::length(p - vec2(0, .95f)) - .16f);
       return Smooth(0, .1f, .92f - glm::length(vec2(p.x * (1.7f - p.y * .5f), p.y))) * notch;
     }},
    {"leaf", [](vec2 p) { return Lens(p / .95f, .5f) * (.75f + .25f * Smooth(.02f, .07f, std::abs(p.x))); }},
    {"puff",
     [](vec2 p) {
       const float edge = .75f + .1f * std::sin(5 * std::atan2(p.y, p.x));
       return Smooth(0, .45f, edge - glm::length(p)) * .9f;
     }},
    {"paper", [](vec2 p) { return Smooth(0, .08f, .8f - std::max(std::abs(p.x) * 1.5f, std::abs(p.y))); }},
    {"ray",
     [](vec2 p) { return (1 - std::abs(p.x)) * (1 - std::abs(p.x)) * (1 - Smooth(.2f, 1, std::abs(p.y))); }},
};
static_assert(std::size(kShapes) == kColumns * kRows);

std::shared_ptr<engine::Texture> DrawShapes() {
  auto texture = std::make_shared<engine::Texture>(kCell * kColumns, kCell * kRows, engine::PixelFormat::R8);
  for (int y = 0; y < texture->height; ++y) {
    for (int x = 0; x < texture->width; ++x) {
      const Shape& shape = kShapes[y / kCell * kColumns + x / kCell];
      // A margin keeps neighbouring shapes from mixing at their edges.
      const vec2 p = (vec2(x % kCell, kCell - 1 - y % kCell) + .5f - kCell / 2.f) / (kCell / 2.f - 2);
      texture->pixels[y * texture->width + x] =
          static_cast<std::uint8_t>(255 * std::clamp(shape.alpha(p), 0.f, 1.f) + .5f);
    }
  }
  return texture;
}

std::shared_ptr<const engine::Material> Make(const std::shared_ptr<engine::Texture>& texture, bool glow) {
  auto material = std::make_shared<engine::Material>();
  material->shader = glow ? "Glow" : "Unlit";
  material->queue = glow ? 3001 : 3000;
  material->values.Set(engine::ValueId("_MainTex"), texture);
  return material;
}

}  // namespace

std::optional<glm::vec4> FindShape(std::string_view name) {
  const auto* shape = std::ranges::find(kShapes, name, &Shape::name);
  if (shape == std::end(kShapes)) return std::nullopt;
  const auto index = static_cast<int>(shape - kShapes);
  const vec2 size(1.f / kColumns, 1.f / kRows);
  const vec2 lower = vec2(index % kColumns, kRows - 1 - index / kColumns) * size;
  return glm::vec4(lower, lower + size);
}

const std::shared_ptr<const engine::Material>& EffectMaterial(bool glow) {
  static const auto texture = DrawShapes();
  static const std::shared_ptr<const engine::Material> materials[] = {Make(texture, false),
                                                                      Make(texture, true)};
  return materials[glow];
}

void AddFlyingLight(engine::Mesh& mesh, const engine::Camera& camera,
                    std::span<const engine::RibbonPoint> tail, float size, const glm::vec4& colour) {
  static const glm::vec4 cell = *FindShape("spot");
  const std::size_t first = mesh.uvs.size();
  engine::AddRibbon(mesh, camera, tail);
  // The tail uses only the middle row of the soft spot's picture, the head all of it.
  for (std::size_t i = first; i < mesh.uvs.size(); ++i) mesh.uvs[i].y = .5f;
  const glm::vec3 &head = tail.back().at, across = camera.object().right() * (size / 2);
  const engine::RibbonPoint spot[] = {{head - across, size, colour}, {head + across, size, colour}};
  engine::AddRibbon(mesh, camera, spot);
  for (std::size_t i = first; i < mesh.uvs.size(); ++i)
    mesh.uvs[i] = glm::mix(vec2(cell.x, cell.y), vec2(cell.z, cell.w), mesh.uvs[i]);
}

}  // namespace field
