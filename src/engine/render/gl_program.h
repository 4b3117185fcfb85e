#pragma once

#include <epoxy/gl.h>

#include <map>
#include <memory>
#include <vector>

#include "engine/render/renderer.h"

namespace engine {

// One compiled form of a shader, and where its values go.
struct GlProgram {
  // What a vertex gets. Values are those of materials, by id.
  struct Input {
    enum Source { kPosition, kNormal, kLocal, kUv, kColour, kLayer, kValue };
    Source source;
    int value = 0;
    int components = 4;
    GLuint location = 0;
  };
  struct Uniform {
    int value;
    GLint location;
    GLenum type;
    int unit = 0;  // of a texture
  };

  GlProgram(const std::string& name, const Shader& shader, const std::string& defines);
  ~GlProgram();
  GlProgram(const GlProgram&) = delete;
  GlProgram& operator=(const GlProgram&) = delete;

  GLuint name = 0;
  GLint place = -1;  // the matrix into the world
  std::vector<Input> inputs;
  std::vector<Uniform> uniforms;
};

// A shader by name with its compiled forms.
class GlShader {
 public:
  GlShader(std::string name, const Shader& shader);

  // The form for an item's values; compiled when first asked for.
  const GlProgram& ProgramFor(const DrawItem& item);
  // What an item, its material or the shader says for a value.
  const Values::Value* Find(const DrawItem& item, int value) const;

  const Shader shader;

 private:
  const GlProgram& Form(unsigned form);

  std::string name_;
  std::vector<int> optional_;
  // By form: a bit for each optional value that is set.
  std::map<unsigned, std::unique_ptr<GlProgram>> programs_;
};

// The values of a whole Draw, as the shaders' uniform block has them.
struct GlFrame {
  glm::mat4 viewProjection;
  glm::vec4 viewpoint;  // w: time
  glm::vec4 ambient;    // w: number of lights
  glm::vec4 fogColour;
  glm::vec4 fogRange;  // begin, 1 / length; 0: no fog
  std::array<glm::vec4, 4> lightDirections, lightColours;
  std::array<std::uint32_t, 4> lightLayers;

  explicit GlFrame(const View& view);
};

// "Unlit", "Lit", "Glow" and "UI".
std::vector<std::pair<std::string, Shader>> BuiltInShaders();

}  // namespace engine
