#include "engine/render/gl_program.h"

#include <fmt/format.h>

#include <algorithm>
#include <glm/matrix.hpp>
#include <optional>
#include <stdexcept>

namespace engine {

namespace {

constexpr const char* kFrame = R"(
precision highp float;
precision highp int;
layout(std140) uniform Frame {
  mat4 engine_ViewProjection;
  vec4 engine_Viewpoint;  // w: time
  vec4 engine_Ambient;  // w: number of lights
  vec4 engine_FogColour;  // a: density
  vec4 engine_FogRange;
  vec4 engine_LightDirections[4];
  vec4 engine_LightColours[4];
  uvec4 engine_LightLayers;
};
)";

constexpr const char* kVertex = R"(
uniform mat4 engine_place;
in vec3 engine_position;
in vec3 engine_normal;
in vec3 local;
in vec2 uv;
in vec4 colour;
in float engine_layer;
#define position ((engine_place * vec4(engine_position, 1.0)).xyz)
#define normal normalize(mat3(engine_place) * engine_normal)
out float engine_fog;
void Project(vec3 world) {
  gl_Position = engine_ViewProjection * vec4(world, 1.0);
  float far = distance(world, engine_Viewpoint.xyz);
  engine_fog = clamp((far - engine_FogRange.x) * engine_FogRange.y, 0.0, 1.0) * engine_FogColour.a;
}
vec3 Lit(vec3 facing) {
  vec3 light = engine_Ambient.rgb;
  for (int i = 0; i < int(engine_Ambient.w); ++i) {
    if ((engine_LightLayers[i] >> uint(engine_layer) & 1u) != 0u) {
      vec4 source = engine_LightColours[i];  // w: softness of the light
      light += source.rgb * max(0.0, source.w - dot(facing, engine_LightDirections[i].xyz));
    }
  }
  return light;
}
)";

constexpr const char* kFragment = R"(
out vec4 pixel;
in float engine_fog;
vec3 Fogged(vec3 c) { return mix(c, engine_FogColour.rgb, engine_fog); }
)";

GLuint Compile(GLenum stage, const std::string& name, const std::string& defines, const char* prelude,
               const std::string& source) {
  const std::string text = "#version 300 es\n" + defines + kFrame + prelude + "#line 1\n" + source;
  const char* lines = text.c_str();
  const GLuint shader = glCreateShader(stage);
  glShaderSource(shader, 1, &lines, nullptr);
  glCompileShader(shader);
  GLint good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (good != 0) return shader;
  char log[1024] = {};
  glGetShaderInfoLog(shader, sizeof log, nullptr, log);
  glDeleteShader(shader);
  throw std::runtime_error(fmt::format("shader {}: {}", name, log));
}

std::optional<GlProgram::Input::Source> BuiltInInput(std::string_view name) {
  using Input = GlProgram::Input;
  if (name == "engine_position") return Input::kPosition;
  if (name == "engine_normal") return Input::kNormal;
  if (name == "local") return Input::kLocal;
  if (name == "uv") return Input::kUv;
  if (name == "colour") return Input::kColour;
  if (name == "engine_layer") return Input::kLayer;
  return std::nullopt;
}

int Components(GLenum type) {
  switch (type) {
    case GL_FLOAT:
      return 1;
    case GL_FLOAT_VEC2:
      return 2;
    case GL_FLOAT_VEC3:
      return 3;
    default:
      return 4;
  }
}

}  // namespace

GlProgram::GlProgram(const std::string& shaderName, const Shader& shader, const std::string& defines) {
  const GLuint vertex = Compile(GL_VERTEX_SHADER, shaderName, defines, kVertex, shader.vertex);
  const GLuint fragment = Compile(GL_FRAGMENT_SHADER, shaderName, defines, kFragment, shader.fragment);
  name = glCreateProgram();
  glAttachShader(name, vertex);
  glAttachShader(name, fragment);
  glLinkProgram(name);
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  GLint good = 0;
  glGetProgramiv(name, GL_LINK_STATUS, &good);
  if (good == 0) {
    char log[1024] = {};
    glGetProgramInfoLog(name, sizeof log, nullptr, log);
    glDeleteProgram(name);
    throw std::runtime_error(fmt::format("shader {}: {}", shaderName, log));
  }

  glUseProgram(name);
  glUniformBlockBinding(name, glGetUniformBlockIndex(name, "Frame"), 0);
  place = glGetUniformLocation(name, "engine_place");

  char text[128];
  GLint count = 0, size = 0;
  GLenum type = 0;
  glGetProgramiv(name, GL_ACTIVE_ATTRIBUTES, &count);
  for (GLint i = 0; i < count; ++i) {
    glGetActiveAttrib(name, i, sizeof text, nullptr, &size, &type, text);
    const GLint location = glGetAttribLocation(name, text);
    if (location < 0) continue;  // built-in inputs such as gl_VertexID
    const auto source = BuiltInInput(text);
    inputs.push_back({source.value_or(Input::kValue), source ? 0 : ValueId(text), Components(type),
                      static_cast<GLuint>(location)});
  }
  glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
  int unit = 0;
  for (GLint i = 0; i < count; ++i) {
    glGetActiveUniform(name, i, sizeof text, nullptr, &size, &type, text);
    const GLint location = glGetUniformLocation(name, text);
    if (location < 0 || location == place) continue;  // uniforms of the frame block have no location
    uniforms.push_back({ValueId(text), location, type});
    if (type != GL_SAMPLER_2D) continue;
    glUniform1i(location, unit);
    uniforms.back().unit = unit++;
  }
}

GlProgram::~GlProgram() { glDeleteProgram(name); }

GlShader::GlShader(std::string name, const Shader& source) : shader(source), name_(std::move(name)) {
  for (const std::string& value : shader.optional) optional_.push_back(ValueId(value));
  Form(0);  // compiles the shader now, to report mistakes early
}

const GlProgram& GlShader::ProgramFor(const DrawItem& item) {
  unsigned form = 0;
  for (std::size_t i = 0; i < optional_.size(); ++i) {
    if (Find(item, optional_[i]) != nullptr) form |= 1u << i;
  }
  return Form(form);
}

const GlProgram& GlShader::Form(unsigned form) {
  auto& program = programs_[form];
  if (program == nullptr) {
    std::string defines;
    for (std::size_t i = 0; i < optional_.size(); ++i) {
      if ((form & 1u << i) != 0) defines += "#define HAS" + shader.optional[i] + "\n";
    }
    program = std::make_unique<GlProgram>(name_, shader, defines);
  }
  return *program;
}

const Values::Value* GlShader::Find(const DrawItem& item, int value) const {
  if (item.own != nullptr) {
    if (const auto* found = item.own->Find(value)) return found;
  }
  if (const auto* found = item.material->values.Find(value)) return found;
  return shader.defaults.Find(value);
}

GlFrame::GlFrame(const View& view)
    : viewProjection(view.projection * view.view),
      viewpoint(glm::vec3(glm::inverse(view.view)[3]), view.time),
      ambient(view.lighting.ambient, 0),
      fogColour(view.lighting.fogColour, view.lighting.fogDensity),
      fogRange(view.lighting.fogStart, 0, 0, 0) {
  const float length = view.lighting.fogEnd - view.lighting.fogStart;
  if (length > 0) fogRange.y = 1 / length;
  for (std::size_t i = 0; i < view.lighting.sources.size(); ++i) {
    const Lighting::Source& source = view.lighting.sources[i];
    lightDirections[i] = glm::vec4(source.direction, 0);
    lightColours[i] = glm::vec4(source.colour / (1 + source.softness), source.softness);
    lightLayers[i] = source.layers;
    if (source.layers != 0) ambient.w = static_cast<float>(i + 1);
  }
}

}  // namespace engine
