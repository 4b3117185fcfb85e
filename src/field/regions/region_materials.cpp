#include "field/regions/region_materials.h"

#include "engine/render/renderer.h"
#include "field/blocks/block_renderer.h"

namespace field {

using engine::Material;
using engine::Shader;
using engine::ValueId;

namespace {

// What has no colour shrinks to a point, which costs nothing.
constexpr char kFlatVertex[] = R"(
in vec4 _Color;
flat out vec4 tint;
void main() { tint = _Color; Project(_Color.a > 0.0 ? position : vec3(0.0)); }
)";
constexpr char kFlatFragment[] = R"(
uniform float _Fade;
flat in vec4 tint;
void main() { pixel = vec4(tint.rgb, tint.a * _Fade); }
)";

// A strip is wide enough for the farthest view; nearer, only its middle is drawn.
constexpr char kLineVertex[] = R"(
in vec4 _Color;
flat out vec4 tint;
out float across;
void main() { tint = _Color; across = uv.x - 0.5; Project(position); }
)";
constexpr char kLineFragment[] = R"(
uniform float _Fade;
flat in vec4 tint;
in float across;
void main() {
  float pixels = abs(across) / max(fwidth(across), 1e-6);
  pixel = vec4(tint.rgb, tint.a * _Fade * (1.0 - smoothstep(0.9, 1.9, pixels)));
}
)";

// _UVParam: what the strip shows across, from and to, and the dashes for a unit of its length.
constexpr char kDashedVertex[] = R"(
in vec4 _Color;
in vec4 _UVParam;
flat out vec4 tint;
out vec2 at;
void main() {
  tint = _Color;
  at = vec2(mix(_UVParam.x, _UVParam.y, uv.x), uv.y * _UVParam.z);
  Project(position);
}
)";
constexpr char kDashedFragment[] = R"(
uniform float _Fade;
flat in vec4 tint;
in vec2 at;
void main() {
  float dash = 1.0 - smoothstep(0.28, 0.32, abs(fract(at.y) - 0.5));
  pixel = vec4(tint.rgb, tint.a * _Fade * dash);
}
)";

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
    renderer.AddShader(name, shader);
  };
  add("RegionGround", kFlatVertex, kFlatFragment, Shader::Blend::Never);
  add("RegionGroundFading", kFlatVertex, kFlatFragment, Shader::Blend::Alpha);
  add("RegionEdge", kLineVertex, kLineFragment, Shader::Blend::Alpha);
  add("RegionDashes", kDashedVertex, kDashedFragment, Shader::Blend::Alpha);
}

RegionMaterials::RegionMaterials(const RegionKind& kind)
    : ground(Make("RegionGround", 10 * kind.level)),
      edge(Make(kind.drawsEdgesEarlier ? "RegionDashes" : "RegionEdge", 10 * kind.level + 1)) {
  SetFade(1, 1);
}

void RegionMaterials::SetFade(float grounds, float edges) {
  ground->shader = grounds < 1 ? "RegionGroundFading" : "RegionGround";
  ground->values.Set(ValueId("_Fade"), grounds);
  edge->values.Set(ValueId("_Fade"), edges);
}

}  // namespace field
