#include "field/blocks/block_materials.h"

#include <fmt/format.h>

#include "engine/render/renderer.h"
#include "field/blocks/block_renderer.h"

namespace field {

using engine::Material;
using engine::Shader;

namespace {

// Patterns start at the middle of the tile, so that they continue in the next tile.
constexpr char kGroundVertex[] = R"(
in vec4 _UVSelect;
out vec2 at;
out vec2 world;
flat out vec2 cell;
flat out vec3 mean;
const vec3 means[16] = vec3[16]({});
void main() {{
  at = local.xz / 25.0;
  world = position.xz;
  cell = _UVSelect.xy;
  mean = means[int(cell.x * 4.0 + 0.5) + 4 * int(3.5 - cell.y * 4.0)];
  Project(position);
}}
)";

// A pattern would flicker when seen from afar, so its mean colour replaces it there. Very near the camera, a
// finer picture is used.
constexpr char kGroundColour[] = R"(
uniform sampler2D _MainTex;
uniform vec4 _EnvColor;
in vec2 at;
in vec2 world;
flat in vec2 cell;
flat in vec3 mean;
#ifdef NEAR
uniform sampler2D _FineTex;
#endif
vec3 Ground() {
  vec2 inCell = clamp(fract(at), 0.004, 0.996) * 0.25;
  vec3 near = texture(_MainTex, cell + inCell).rgb;
  vec2 step = fwidth(at);
#ifdef NEAR
  vec3 fine = texture(_FineTex, cell + clamp(fract(at), 0.001, 0.999) * 0.25).rgb;
  near = mix(fine, near, clamp(max(step.x, step.y) * 512.0 - 1.0, 0.0, 1.0));
#endif
  return mix(near, mean, clamp(max(step.x, step.y) * 8.0 - 0.2, 0.0, 1.0)) * _EnvColor.rgb;
}
)";

constexpr char kFixedFragment[] = "void main() { pixel = vec4(Fogged(Ground()), 1.0); }";

// The paint spreads with the ring from the point that was tapped.
constexpr char kRingFragment[] = R"(
uniform vec4 _WorldXZ_Radius_Intense;
uniform float _FadeParam;
void main() {
  float distance = length(world - _WorldXZ_Radius_Intense.xy);
  float inner = _WorldXZ_Radius_Intense.z, outer = _WorldXZ_Radius_Intense.w;
  float band = smoothstep(inner - 4.0, inner, distance) * (1.0 - smoothstep(outer - 0.5, outer + 0.5, distance));
  float covered = 1.0 - smoothstep(outer - 0.5, outer + 0.5, distance);
  float left = clamp(1.0 - _FadeParam * 8.0, 0.0, 1.0);
  vec3 painted = mix(Ground(), _EnvColor.rgb, 0.8 * band * left);
  pixel = vec4(Fogged(painted), mix(1.0, mix(0.25, 1.0, covered), left));
}
)";

// The height of an outline's vertex is its place across the strip: 1 outside, 0 inside, and 0.625 where the
// ground ends. The line reaches half a pixel beyond the ground and has soft sides, so that the whole block
// looks smooth even without multisampling. From afar, it stays three pixels wide, as far as the strip allows.
constexpr char kOutlineVertex[] = R"(
in vec4 _Color;
out vec4 colour4;
out float across;
void main() { colour4 = _Color; across = local.y; Project(vec3(position.x, position.y - local.y, position.z)); }
)";
constexpr char kOutlineFragment[] = R"(
in vec4 colour4;
in float across;
void main() {
  float step = max(fwidth(across), 1e-6);
  float end = min(max(0.625 + 0.5 * step, 3.5 * step), 1.0 - 0.5 * step);
  float shown = clamp(across / step, 0.0, 1.0) * clamp((end - across) / step + 0.5, 0.0, 1.0);
  pixel = vec4(Fogged(colour4.rgb), colour4.a * shown);
}
)";

constexpr char kSelectedVertex[] = R"(
in vec4 _Color;
out vec4 colour4;
out vec2 at;
void main() { colour4 = _Color; at = local.xz; Project(position); }
)";
constexpr char kSelectedFragment[] = R"(
uniform float _Alpha;
uniform vec4 _EnvColor;
in vec4 colour4;
in vec2 at;
void main() {
  float stripe = smoothstep(0.35, 0.65, abs(fract((at.x + at.y) / 12.5) - 0.5) * 2.0);
  float alpha = colour4.a * mix(0.2, 1.0, _Alpha) * mix(0.45, 0.9, stripe);
  pixel = vec4(Fogged(colour4.rgb * _EnvColor.rgb), alpha);
}
)";

constexpr char kShadowVertex[] = R"(
out vec4 tint;
out vec2 at;
void main() { tint = colour; at = uv; Project(position); }
)";
constexpr char kShadowFragment[] = R"(
uniform sampler2D _MainTex;
in vec4 tint;
in vec2 at;
void main() { pixel = vec4(Fogged(tint.rgb), tint.a * texture(_MainTex, at).a); }
)";

// Parts that emit light have an alpha of 0, and stay as bright at night.
constexpr char kPropVertex[] = R"(
uniform vec4 _EnvColor;
out vec3 shade;
out vec4 seen;
void main() {
  shade = TINT.rgb * colour.rgb * mix(vec3(1.0), Lit(normal) * _EnvColor.rgb, colour.a);
  Project(position);
  seen = vec4(gl_Position.xyw, TINT.a > 0.0 ? position.y : TINT.a);
}
)";
constexpr char kPropFragment[] = R"(
in vec3 shade;
in vec4 seen;
void main() {
  if (GivesWay(seen)) discard;
  pixel = vec4(Fogged(shade), 1.0);
}
)";

constexpr char kAuroraVertex[] = R"(
out vec2 at;
void main() { at = uv; Project(position); }
)";
constexpr char kAuroraFragment[] = R"(
in vec2 at;
void main() {
  float beams = 0.6 + 0.4 * sin(at.x * 6.2832 * 3.0);
  pixel = vec4(vec3(1.0, 0.93, 0.62) * beams, at.y * at.y * 0.8);
}
)";

std::string GroundVertex() {
  std::string means;
  for (const glm::vec3& m : MeanColours(*DrawGroundAtlas(false))) {
    means += fmt::format("{}vec3({:.3f}, {:.3f}, {:.3f})", means.empty() ? "" : ", ", m.x, m.y, m.z);
  }
  return fmt::format(kGroundVertex, means);
}

std::shared_ptr<Material> Make(const char* shader, BlockLayer layer) {
  auto material = std::make_shared<Material>();
  material->shader = shader;
  material->queue = static_cast<int>(layer);
  return material;
}

}  // namespace

// Makes things that hide the player's figure see-through, but not near the ground: that would only show the
// figure's feet, and separate things from their shadows.
const char* const kPlayerWindow = R"(
uniform vec4 _Window;
uniform float _WindowDepth;
const float steps[16] = float[16](0.03, 0.53, 0.16, 0.66, 0.78, 0.28, 0.91, 0.41,
                                  0.22, 0.72, 0.09, 0.59, 0.97, 0.47, 0.84, 0.34);
bool GivesWay(vec4 seen) {
  vec2 aside = (seen.xy / seen.z - _Window.xy) / max(_Window.zw, vec2(0.0001));
  float nearness = clamp(_WindowDepth - seen.z + 0.75, 0.0, 1.0);  // 0 behind the player
  float height = clamp(0.5 * seen.w - 1.5, 0.0, 1.0);
  float gap = seen.w < 0.0 ? -seen.w : clamp(2.0 - 4.0 * length(aside), 0.0, 1.0) * nearness * height;
  ivec2 at = ivec2(gl_FragCoord.xy) & 3;
  return gap > 0.0 && steps[at.y * 4 + at.x] < gap * 0.8;
}
)";

void AddBlockShaders(engine::Renderer& renderer) {
  const auto addFlat = [&](const char* name, const std::string& vertex, std::string fragment,
                           Shader::Blend blend) {
    Shader shader;
    shader.vertex = vertex;
    shader.fragment = std::move(fragment);
    shader.blend = blend;
    shader.depth = false;
    renderer.AddShader(name, shader);
  };
  const std::string ground = GroundVertex(), colour = kGroundColour, near = "#define NEAR\n" + colour;
  addFlat("CityGround", ground, colour + kFixedFragment, Shader::Blend::Never);
  addFlat("CityGroundRing", ground, colour + kRingFragment, Shader::Blend::Alpha);
  addFlat("NearCityGround", ground, near + kFixedFragment, Shader::Blend::Never);
  addFlat("NearCityGroundRing", ground, near + kRingFragment, Shader::Blend::Alpha);
  addFlat("CityOutline", kOutlineVertex, kOutlineFragment, Shader::Blend::Alpha);
  addFlat("CitySelected", kSelectedVertex, kSelectedFragment, Shader::Blend::Alpha);
  addFlat("GroundShadow", kShadowVertex, kShadowFragment, Shader::Blend::Alpha);
  Shader prop;
  prop.fragment = fmt::format("{}{}", kPlayerWindow, kPropFragment);
  prop.vertex = fmt::format("#define TINT vec4(1.0){}", kPropVertex);
  renderer.AddShader("CityProp", prop);
  prop.vertex = fmt::format("in vec4 _Color;\n#define TINT _Color{}", kPropVertex);
  prop.defaults.Set(engine::ValueId("_Color"), glm::vec4(1));
  renderer.AddShader("CityThing", prop);
  Shader aurora;
  aurora.vertex = kAuroraVertex;
  aurora.fragment = kAuroraFragment;
  aurora.blend = Shader::Blend::Add;
  aurora.bothSides = true;
  renderer.AddShader("Aurora", aurora);
}

BlockMaterials::BlockMaterials()
    : outline(Make("CityOutline", BlockLayer::Outline)),
      selected(Make("CitySelected", BlockLayer::Selection)),
      prop(Make("CityProp", BlockLayer::Solid)),
      aurora(Make("Aurora", BlockLayer::Glow)),
      thing(Make("CityThing", BlockLayer::Thing)),
      distantThing(Make("DistantThing", BlockLayer::Thing)) {
  for (const bool remote : {false, true}) {
    const auto atlas = DrawGroundAtlas(remote);
    if (!remote) means = MeanColours(*atlas);
    ground[remote] = Make("CityGround", BlockLayer::CityGround);
    groundAnimation[remote] = Make("CityGroundRing", BlockLayer::CityGround);
    for (const auto& m : {ground[remote], groundAnimation[remote]})
      m->values.Set(engine::ValueId("_MainTex"), atlas);
  }
  prop->reach = 400;  // props farther away are too small to be worth drawing
  SetEnvironment(glm::vec4(1), glm::vec4(1));
}

void BlockMaterials::SetEnvironment(const glm::vec4& colour, const glm::vec4& selection) {
  selected->values.Set(engine::ValueId("_EnvColor"), selection);
  for (const auto& m :
       {ground[0], ground[1], groundAnimation[0], groundAnimation[1], prop, thing, distantThing}) {
    m->values.Set(engine::ValueId("_EnvColor"), colour);
  }
}

void BlockMaterials::ShowFine(const std::shared_ptr<engine::Texture>& fineGrounds) {
  ground[0]->shader = fineGrounds ? "NearCityGround" : "CityGround";
  groundAnimation[0]->shader = fineGrounds ? "NearCityGroundRing" : "CityGroundRing";
  if (fineGrounds == nullptr) return;
  for (const auto& m : {ground[0], groundAnimation[0]})
    m->values.Set(engine::ValueId("_FineTex"), fineGrounds);
}

void BlockMaterials::SetWindow(const glm::vec4& ellipse, float depth) {
  for (const auto& m : {prop, thing, distantThing}) {
    m->values.Set(engine::ValueId("_Window"), ellipse);
    m->values.Set(engine::ValueId("_WindowDepth"), depth);
  }
}

}  // namespace field
