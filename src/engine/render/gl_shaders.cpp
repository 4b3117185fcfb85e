#include "engine/render/gl_program.h"

namespace engine {

namespace {

constexpr const char* kTinted = R"(
in vec4 _Color;
out vec4 tint;
out vec2 at;
void main() {
  tint = colour * _Color;
  at = uv;
  Project(position);
}
)";

constexpr const char* kLit = R"(
in vec4 _Color;
out vec4 tint;
out vec2 at;
void main() {
  tint = colour * _Color * vec4(Lit(normal), 1.0);
  at = uv;
  Project(position);
}
)";

constexpr const char* kPicture = R"(
in vec4 tint;
in vec2 at;
#ifdef HAS_MainTex
uniform sampler2D _MainTex;
#endif
void main() {
  pixel = tint;
#ifdef HAS_MainTex
  pixel *= texture(_MainTex, at);
#endif
  pixel.rgb = Fogged(pixel.rgb);
}
)";

// Fog only weakens a glow: the picture to which the glow is added already has the fog's colour.
constexpr const char* kGlow = R"(
in vec4 tint;
in vec2 at;
uniform sampler2D _MainTex;
void main() {
  pixel = tint * texture(_MainTex, at);
  pixel.a *= 1.0 - engine_fog;
}
)";

constexpr const char* kClippedVertex = R"(
in vec4 _Color;
#ifdef HAS_ClipRect
in vec4 _ClipRect;
out vec4 within;
#endif
out vec4 tint;
out vec2 at;
void main() {
  tint = colour * _Color;
  at = uv;
#ifdef HAS_ClipRect
  within = vec4(local.xy - _ClipRect.xy, _ClipRect.zw - local.xy);
#endif
  Project(position);
}
)";

constexpr const char* kClippedPicture = R"(
in vec4 tint;
in vec2 at;
#ifdef HAS_MainTex
uniform sampler2D _MainTex;
#endif
#ifdef HAS_ClipRect
in vec4 within;
#endif
void main() {
#ifdef HAS_ClipRect
  if (any(lessThan(within, vec4(0.0)))) discard;
#endif
  pixel = tint;
#ifdef HAS_MainTex
  pixel *= texture(_MainTex, at);
#endif
}
)";

}  // namespace

std::vector<std::pair<std::string, Shader>> BuiltInShaders() {
  Shader unlit;
  unlit.vertex = kTinted;
  unlit.fragment = kPicture;
  unlit.optional = {"_MainTex"};
  unlit.defaults.Set(ValueId("_Color"), glm::vec4(1));

  Shader lit = unlit;
  lit.vertex = kLit;
  lit.blend = Shader::Blend::Never;

  Shader glow = unlit;
  glow.fragment = kGlow;
  glow.blend = Shader::Blend::Add;
  glow.optional.clear();
  glow.bothSides = true;

  Shader ui = unlit;
  ui.vertex = kClippedVertex;
  ui.fragment = kClippedPicture;
  ui.blend = Shader::Blend::Alpha;
  ui.depth = false;
  ui.bothSides = true;
  ui.optional.push_back("_ClipRect");

  Shader copy = unlit;
  copy.blend = Shader::Blend::Never;
  copy.depth = false;
  copy.bothSides = true;

  return {{"Unlit", unlit}, {"Lit", lit}, {"Glow", glow}, {"UI", ui}, {"Copy", copy}};
}

}  // namespace engine
