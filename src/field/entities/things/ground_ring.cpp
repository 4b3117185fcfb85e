#include "field/entities/things/ground_ring.h"

#include <cmath>
#include <glm/gtc/constants.hpp>
#include <span>

#include "engine/render/mesh.h"

namespace field {

namespace {

constexpr int kQueue = 2600;  // drawn over the ground, but behind things in front

struct Step {
  float radius, white, dense;
  int pixels = 0;  // added to the radius on the screen, so that edges stay soft however small the ring is
};
// The steps go from the middle outwards. The disc gets denser towards the rim, which contains a white line.
constexpr Step kFilled[] = {{0, 0, .05f},  {.7f, 0, .1f},      {.944f, 0, .28f, -1}, {.952f, 1, 1},
                            {.973f, 1, 1}, {.977f, 0, .8f, 1}, {.994f, 0, .8f, 1},   {1, 0, 0, 2}};
constexpr Step kRim[] = {{.946f, 0, 0, -1}, {.956f, 1, 1}, {.972f, 1, 1}, {.982f, 0, .8f, 1}, {1, 0, 0, 2}};

constexpr char kVertex[] = R"(
in vec4 _Color;
out vec4 tint;
void main() {
  tint = vec4(mix(_Color.rgb, vec3(1.0), colour.r), _Color.a * colour.a);
  float pixel = distance(position, engine_Viewpoint.xyz) * 0.0008;
  Project(position + vec3(uv.x, 0.0, uv.y) * pixel);
}
)";
constexpr char kFragment[] = R"(
in vec4 tint;
void main() { pixel = vec4(Fogged(tint.rgb), tint.a); }
)";

std::shared_ptr<const engine::Mesh> Rings(std::span<const Step> steps, std::uint32_t sides) {
  const auto rings = static_cast<std::uint32_t>(steps.size());
  auto band = std::make_shared<engine::Mesh>();
  for (std::uint32_t side = 0; side < sides; ++side) {
    const float angle = static_cast<float>(side) * glm::two_pi<float>() / sides;
    for (const Step& step : steps) {
      const glm::vec2 way(std::sin(angle), std::cos(angle));
      band->positions.push_back(glm::vec3(way.x, 0, way.y) * step.radius);
      band->uvs.push_back(way * static_cast<float>(step.pixels));
      band->colours.push_back(static_cast<std::uint32_t>(step.dense * 255) << 24 |
                              (step.white > 0 ? 255 : 0));
    }
    for (std::uint32_t ring = 0; ring + 1 < rings; ++ring) {
      for (const std::uint32_t corner : {0u, 1u, rings + 1, 0u, rings + 1, rings})
        band->indices.push_back((side * rings + ring + corner) % (sides * rings));
    }
  }
  band->RecomputeBounds();
  return band;
}

std::shared_ptr<const engine::Material> Flat() {
  auto flat = std::make_shared<engine::Material>();
  flat->shader = "GroundRing";
  flat->queue = kQueue;
  return flat;
}

}  // namespace

void AddRingShader(engine::Renderer& renderer) {
  engine::Shader shader;
  shader.vertex = kVertex;
  shader.fragment = kFragment;
  renderer.AddShader("GroundRing", shader);
}

GroundRing::GroundRing(const glm::vec4& colour, bool filled) {
  static const auto rim = Rings(kRim, 40), disc = Rings(kFilled, 80);
  static const auto flat = Flat();
  mesh = filled ? disc : rim;
  materials = {flat};
  values.Set(engine::ValueId("_Color"), colour);
}

}  // namespace field
