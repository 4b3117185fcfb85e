#include "field/regions/region_materials.h"

#include <cmath>

#include "engine/render/picture.h"
#include "engine/render/renderer.h"
#include "engine/scene/catalogue.h"
#include "field/blocks/block_renderer.h"

namespace field {

using engine::Material;
using engine::Shader;
using engine::Texture;
using engine::ValueId;

namespace {

// Draws grounds and parts. Anything without a colour shrinks to a point, which costs nothing. A picture that
// covers the whole country shades the mountains. _Relief contains its south-western corner, and the share of
// the picture that one unit of the world covers.
//
// Parts fade in over ground that has already faded in. The change of colour from this ground is compensated
// here, so that a part that looks the same on the finer layer keeps its colour while the layers change.
// Unpainted parts have an alpha of 0, and take the colour of the ground as the streets around them fade. The
// alpha of painted quarters rises from 0.5 to 1 with their share: with _Quiet, the less is painted, the paler
// they are.
// Everything has one shader, and so needs one draw call.
constexpr char kGroundVertex[] = R"(
uniform vec4 _Relief;
uniform float _Fade;
uniform float _PartFade;
uniform float _Covered;
uniform float _Streets;
uniform float _Quiet;
in vec4 _Color;
in float _IsPart;
flat out vec4 tint;
out vec2 at;
void main() {
  vec3 part = mix(_Color.rgb, colour.rgb,
                  colour.a > 0.0 ? 1.0 - _Quiet * (1.5 - colour.a) : _Streets);
  tint = _IsPart > 0.0 ? vec4(mix(part, _Color.rgb, -_Covered), _PartFade)
                       : vec4(_Color.rgb, _Color.a * _Fade);
  at = (position.xz - _Relief.xy) * _Relief.zw;
  Project(_Color.a > 0.0 ? position : vec3(0.0));
}
)";
constexpr char kGroundFragment[] = R"(
uniform float _Strength;
uniform sampler2D _Mountains;
uniform float _Lit;
uniform sampler2D _Lights;
flat in vec4 tint;
in vec2 at;
void main() {
  vec3 ground = tint.rgb;
#ifdef HAS_Mountains
  ground *= 1.0 + (texture(_Mountains, at).a - 0.62) * _Strength;  // 0.62: flat land
#endif
#ifdef HAS_Lights
  vec2 there = at - vec2(0.5 / 27.0, 0.0), side = 0.5 * fwidth(at), other = vec2(side.x, -side.y);
  float lights = texture(_Lights, there - side).a + texture(_Lights, there + side).a +
                 texture(_Lights, there - other).a + texture(_Lights, there + other).a;
  // The lights of towns stay darker than those of the player.
  ground = mix(ground, vec3(1.0, 0.8, 0.45), _Lit * 0.25 * lights);
#endif
  pixel = vec4(ground, tint.a);
}
)";

// Draws borders. Their strips are wide enough for the farthest view; closer in, only the middle is drawn.
constexpr char kLineVertex[] = R"(
in vec4 _Color;
flat out vec4 tint;
out float across;
void main() { tint = _Color; across = uv.x - 0.5; Project(position); }
)";
constexpr char kLineFragment[] = R"(
uniform float _Fade;
uniform float _Width;
flat in vec4 tint;
in float across;
void main() {
  float pixels = abs(across) / max(fwidth(across), 1e-6);
  pixel = vec4(tint.rgb, tint.a * _Fade * clamp(0.5 * _Width + 0.5 - pixels, 0.0, 1.0));
}
)";

// Draws streets that are two pixels wide at any zoom. Both vertices at the end of a side are on the street
// itself, and are moved away from it along their normals. uv.y is the share of lamplight: lit streets stay
// when the others fade.
constexpr char kStreetVertex[] = R"(
uniform float _Pixel;
uniform float _Streets;
uniform float _Fade;
uniform float _Quiet;
flat out vec4 tint;
out float across;
void main() {
  tint = vec4(colour.rgb, colour.a * _Fade * max(uv.y, _Streets) * (1.0 - 0.8 * _Quiet * uv.y));
  across = 1.5 * uv.x;
  Project(position + normal * (across * _Pixel));
}
)";
constexpr char kStreetFragment[] = R"(
flat in vec4 tint;
in float across;
void main() { pixel = vec4(tint.rgb, tint.a * min(1.5 - abs(across), 1.0)); }
)";

// Loads a picture with one byte per pixel, which all layers share.
std::shared_ptr<Texture> ReadGrey(const char* name, std::weak_ptr<Texture>& kept, float (*shown)(float)) {
  if (auto grey = kept.lock()) return grey;
  const auto picture = engine::ReadPicture(engine::Catalogue::Current().assets() / "japan" / name);
  if (picture == nullptr) return nullptr;
  auto grey = std::make_shared<Texture>(picture->width, picture->height, engine::PixelFormat::R8);
  for (std::size_t i = 0; i < grey->pixels.size(); ++i)
    grey->pixels[i] = std::uint8_t(255 * shown(picture->pixels[4 * i] / 255.f) + .5f);
  kept = grey;
  return grey;
}

std::shared_ptr<Material> Make(const char* shader, int order) {
  auto material = std::make_shared<Material>();
  material->shader = shader;
  material->queue = static_cast<int>(BlockLayer::Region) + order;
  return material;
}

}  // namespace

void AddRegionShaders(engine::Renderer& renderer) {
  const auto add = [&](const char* name, const char* vertex, const char* fragment, Shader::Blend blend) {
    Shader shader;
    shader.vertex = vertex;
    shader.fragment = fragment;
    shader.blend = blend;
    shader.depth = false;
    if (fragment == kGroundFragment) shader.optional = {"_Mountains", "_Lights"};
    renderer.AddShader(name, shader);
  };
  add("RegionGround", kGroundVertex, kGroundFragment, Shader::Blend::Never);
  add("RegionGroundFading", kGroundVertex, kGroundFragment, Shader::Blend::Alpha);
  add("RegionEdge", kLineVertex, kLineFragment, Shader::Blend::Alpha);
  add("RegionStreets", kStreetVertex, kStreetFragment, Shader::Blend::Alpha);
}

// The order of drawing, from below: all grounds, the coarser over the finer; painted parts, the finer over
// the coarser; lines.
RegionMaterials::RegionMaterials(const RegionKind& kind)
    : ground(Make("RegionGround", 10 * kind.level)),
      parts(Make("RegionGroundFading", 60 - kind.level)),
      streets(Make("RegionStreets", 60 + kind.level)),
      edge(Make("RegionEdge", 70 + kind.level)) {
  static std::weak_ptr<Texture> mountains, lights;
  if (kind.relief > 0) mountains_ = ReadGrey("relief.png", mountains, [](float height) { return height; });
  if (kind.hasLights)
    lights_ = ReadGrey("lights.png", lights, [](float people) { return 1 - std::exp(-2 * people * people); });
  edge->values.Set(ValueId("_Width"), kind.borderWidth);
  SetFade(1, 1, 1);
}

void RegionMaterials::SetFade(float grounds, float edges, float painted) {
  ground->shader = grounds < 1 ? "RegionGroundFading" : "RegionGround";
  ground->values.Set(ValueId("_Fade"), grounds);
  // While a part fades in, some of the ground still shows through. "_Covered" is how much of its colour the
  // shader has to take away from the part.
  const float part = painted * (2 - painted);
  parts->shader = part < 1 ? "RegionGroundFading" : "RegionGround";
  parts->values.Set(ValueId("_PartFade"), part);
  parts->values.Set(ValueId("_Covered"), part > 0 ? painted * (1 - part) / part : 0);
  edge->values.Set(ValueId("_Fade"), edges);
  streets->values.Set(ValueId("_Fade"), painted);
}

void RegionMaterials::SetQuiet(float quiet) {
  for (Material* material : {parts.get(), streets.get()}) material->values.Set(ValueId("_Quiet"), quiet);
}

void RegionMaterials::SetStreets(float shown, float pixel) {
  streetsShown_ = shown;
  parts->values.Set(ValueId("_Streets"), shown);
  streets->values.Set(ValueId("_Streets"), shown);
  streets->values.Set(ValueId("_Pixel"), pixel);
}

void RegionMaterials::SetRelief(const glm::vec3& southWest, const glm::vec3& northEast, float strength) {
  const glm::vec2 corner(southWest.x, southWest.z), size = glm::vec2(northEast.x, northEast.z) - corner;
  for (Material* material : {ground.get(), parts.get()}) {
    engine::Values& values = material->values;
    if (strength == 0 || mountains_ == nullptr) {
      values.Remove(ValueId("_Mountains"));
      continue;
    }
    values.Set(ValueId("_Mountains"), mountains_);
    values.Set(ValueId("_Relief"), glm::vec4(corner, 1.f / size));
    values.Set(ValueId("_Strength"), strength);
  }
}

void RegionMaterials::SetLights(float strength) {
  for (Material* material : {ground.get(), parts.get()}) {
    engine::Values& values = material->values;
    if (strength == 0 || lights_ == nullptr) {
      values.Remove(ValueId("_Lights"));
      continue;
    }
    values.Set(ValueId("_Lights"), lights_);
    values.Set(ValueId("_Lit"), strength);
  }
}

}  // namespace field
