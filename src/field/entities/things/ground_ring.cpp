#include "field/entities/things/ground_ring.h"

namespace App::Field::Maps {

namespace {

constexpr int kQueue = 2600;  // over the ground, behind what stands in front

constexpr char kVertex[] = R"(
in vec4 _Color;
out vec4 tint;
out vec2 at;
void main() {
  tint = _Color;
  at = local.xz;
  Project(position);
}
)";
// Denser towards its rim, which has a white line inside.
constexpr char kFragment[] = R"(
in vec4 tint;
in vec2 at;
void main() {
  float from = length(at), soft = clamp(fwidth(from), 0.001, 0.012);
  float line = smoothstep(0.95 - soft, 0.95 + soft, from), rim = smoothstep(0.975 - soft, 0.975 + soft, from);
  float inside = mix(0.05 + 0.06 * from, 0.28, smoothstep(0.7, 0.95, from));
  float dense = mix(mix(inside, 1.0, line), 0.8, rim) * (1.0 - smoothstep(1.0 - soft, 1.0, from));
  pixel = vec4(Fogged(mix(tint.rgb, vec3(1.0), line - rim)), dense * tint.a);
}
)";

std::shared_ptr<const engine::Mesh> Square() {
  auto square = std::make_shared<engine::Mesh>();
  square->positions = {{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}, {1, 0, -1}};
  square->indices = {0, 1, 2, 0, 2, 3};
  square->RecomputeBounds();
  return square;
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

GroundRing::GroundRing(const glm::vec4& colour) {
  static const auto square = Square();
  static const auto flat = Flat();
  mesh = square;
  materials = {flat};
  values.Set(engine::ValueId("_Color"), colour);
}

}  // namespace App::Field::Maps
