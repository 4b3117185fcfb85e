#include "engine/render/gl_program.h"

#include <fmt/format.h>

#include <glm/gtc/type_ptr.hpp>
#include <regex>
#include <stdexcept>

namespace engine {

namespace {

// What both parts of every shader know. Fog and light are made per vertex or per pixel, wherever they are
// asked for; what a shader doesn't use, the compiler drops.
constexpr char kCommon[] = R"(
precision highp float;
precision highp int;
precision highp sampler2D;
uniform vec3 engine_fog;  // start, 1 / length, 0 for none
uniform vec3 engine_fogColour, engine_ambient;
uniform vec3 engine_lightDirection[4], engine_lightColour[4];
uniform int engine_lightLayers[4];
uniform float engine_time;
vec3 LitIn(int layer, vec3 normal) {
  vec3 light = engine_ambient;
  for (int i = 0; i < 4; ++i) {
    if ((engine_lightLayers[i] >> layer & 1) != 0) {
      light += engine_lightColour[i] * max(0.0, -dot(normal, engine_lightDirection[i]));
    }
  }
  return light;
}
)";

constexpr char kVertex[] = R"(
layout(location = 0) in vec3 engine_position;
layout(location = 1) in vec4 engine_normal;
layout(location = 2) in vec2 engine_uv;
layout(location = 3) in vec4 engine_colour;
layout(location = 4) in uint engine_slot;
uniform sampler2D engine_items;
uniform mat4 engine_view, engine_projection;
out float engine_fogAmount;
flat out int engine_layer;
vec3 position, normal, local;
vec2 uv;
vec4 colour;
vec4 ItemData(int i) {
  int slot = int(engine_slot);
  return texelFetch(engine_items, ivec2((slot & 127) * 8 + i, slot >> 7), 0);
}
void Project(vec3 at) {
  vec4 seen = engine_view * vec4(at, 1.0);
  engine_fogAmount = clamp((length(seen.xyz) - engine_fog.x) * engine_fog.y, 0.0, engine_fog.z);
  gl_Position = engine_projection * seen;
}
vec3 Lit(vec3 n) { return LitIn(engine_layer, n); }
)";

constexpr char kFragment[] = R"(
in float engine_fogAmount;
flat in int engine_layer;
out vec4 pixel;
vec3 Fogged(vec3 colour) { return mix(colour, engine_fogColour, engine_fogAmount); }
vec3 Lit(vec3 n) { return LitIn(engine_layer, normalize(n)); }
)";

constexpr char kVertexMain[] = R"(
void main() {{
  vec4 x = ItemData(0), y = ItemData(1), z = ItemData(2);
  engine_layer = int(ItemData(3).x);
  local = engine_position;
  position = vec3(dot(x.xyz, local) + x.w, dot(y.xyz, local) + y.w, dot(z.xyz, local) + z.w);
  normal = engine_normal.xyz == vec3(0.0) ? vec3(0.0, 1.0, 0.0)
      : normalize(vec3(dot(x.xyz, engine_normal.xyz), dot(y.xyz, engine_normal.xyz), dot(z.xyz, engine_normal.xyz)));
  uv = engine_uv;
  colour = engine_colour;
{}  ShaderMain();
}}
)";

GLuint Compile(GLenum kind, const std::string& name, const std::string& text) {
  const GLuint shader = glCreateShader(kind);
  const char* source = text.c_str();
  glShaderSource(shader, 1, &source, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good == GL_TRUE) return shader;
  char words[2048] = "";
  glGetShaderInfoLog(shader, sizeof words, nullptr, words);
  glDeleteShader(shader);
  throw std::runtime_error(fmt::format("shader {}: {}", name, words));
}

}  // namespace

GlProgram::GlProgram(const std::string& name, const Shader& shader, const std::vector<std::string>& defined) {
  std::string head = "#version 300 es\n";
  for (const std::string& value : defined) head += "#define HAS" + value + " 1\n";
  std::string vertex = std::regex_replace(shader.vertex, std::regex(R"(\bmain\b)"), "ShaderMain");
  TakeItemValues(vertex);
  std::string reads;
  for (std::size_t i = 0; i < itemValues_.size(); ++i) {
    reads += fmt::format("  {} = ItemData({}).{};\n", ValueName(itemValues_[i].id), 4 + i,
                         std::string_view("xyzw").substr(0, itemValues_[i].size));
  }
  const GLuint parts[] = {
      Compile(GL_VERTEX_SHADER, name, head + kCommon + kVertex + vertex + fmt::format(kVertexMain, reads)),
      Compile(GL_FRAGMENT_SHADER, name, head + kCommon + kFragment + shader.fragment)};
  name_ = glCreateProgram();
  for (const GLuint part : parts) {
    glAttachShader(name_, part);
    glDeleteShader(part);
  }
  glLinkProgram(name_);
  GLint good = 0;
  glGetProgramiv(name_, GL_LINK_STATUS, &good);
  if (good != GL_TRUE) {
    char words[2048] = "";
    glGetProgramInfoLog(name_, sizeof words, nullptr, words);
    glDeleteProgram(name_);
    throw std::runtime_error(fmt::format("shader {}: {}", name, words));
  }
  FindUniforms();
}

// "in vec4 _Color;" becomes a global that is filled from the item's data.
void GlProgram::TakeItemValues(std::string& vertex) {
  static const std::regex declaration(R"(\bin\s+(float|vec2|vec3|vec4)\s+(_\w+)\s*;)");
  for (std::sregex_iterator at(vertex.begin(), vertex.end(), declaration), end; at != end; ++at) {
    const std::string type = (*at)[1];
    itemValues_.push_back({ValueId((*at)[2].str()), type == "float" ? 1 : type.back() - '0'});
  }
  if (itemValues_.size() > kItemValues)
    throw std::runtime_error("a shader has too many values of single items");
  vertex = std::regex_replace(vertex, declaration, "$1 $2;");
}

void GlProgram::FindUniforms() {
  glUseProgram(name_);
  glUniform1i(glGetUniformLocation(name_, "engine_items"), kItemsUnit);
  GLint count = 0;
  glGetProgramiv(name_, GL_ACTIVE_UNIFORMS, &count);
  int unit = kFirstFreeUnit;
  for (GLint i = 0; i < count; ++i) {
    char name[128];
    GLint size;
    GLenum type;
    glGetActiveUniform(name_, i, sizeof name, nullptr, &size, &type, name);
    if (name[0] != '_') continue;
    Value value{ValueId(name), type == GL_FLOAT        ? 1
                               : type == GL_FLOAT_VEC2 ? 2
                               : type == GL_FLOAT_VEC3 ? 3
                                                       : 4};
    value.isTexture = type == GL_SAMPLER_2D;
    value.place = glGetUniformLocation(name_, name);
    if (value.isTexture) {
      value.unit = unit++;
      glUniform1i(value.place, value.unit);
    }
    uniforms_.push_back(value);
  }
}

void GlProgram::Use(const View& view) const {
  const auto at = [this](const char* name) { return glGetUniformLocation(name_, name); };
  const Lighting& light = view.lighting;
  const float fogLength = light.fogEnd - light.fogStart;
  glUseProgram(name_);
  glUniformMatrix4fv(at("engine_view"), 1, GL_FALSE, glm::value_ptr(view.view));
  glUniformMatrix4fv(at("engine_projection"), 1, GL_FALSE, glm::value_ptr(view.projection));
  glUniform3f(at("engine_fog"), light.fogStart, fogLength != 0 ? 1 / fogLength : 0, fogLength != 0 ? 1 : 0);
  glUniform3fv(at("engine_fogColour"), 1, glm::value_ptr(light.fogColour));
  glUniform3fv(at("engine_ambient"), 1, glm::value_ptr(light.ambient));
  glUniform1f(at("engine_time"), view.time);
  glm::vec3 directions[4], colours[4];
  GLint layers[4];
  for (int i = 0; i < 4; ++i) {
    directions[i] = light.sources[i].direction;
    colours[i] = light.sources[i].colour;
    layers[i] = static_cast<GLint>(light.sources[i].layers);
  }
  glUniform3fv(at("engine_lightDirection"), 4, &directions[0].x);
  glUniform3fv(at("engine_lightColour"), 4, &colours[0].x);
  glUniform1iv(at("engine_lightLayers"), 4, layers);
}

}  // namespace engine
