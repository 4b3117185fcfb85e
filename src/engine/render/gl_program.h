#pragma once

#include <epoxy/gl.h>

#include <map>
#include <memory>
#include <vector>

#include "engine/render/renderer.h"

namespace engine {

// One compiled form of a shader, with the locations of its inputs and uniforms.
struct GlProgram {
  // An attribute of a vertex. For kValue, `value` is the ValueId of a material's value.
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
    int unit = 0;  // texture unit
  };

  GlProgram(const std::string& name, const Shader& shader, const std::string& defines);
  ~GlProgram();
  GlProgram(const GlProgram&) = delete;
  GlProgram& operator=(const GlProgram&) = delete;

  GLuint name = 0;
  GLint place = -1;  // location of the matrix that places a mesh in the world
  std::vector<Input> inputs;
  std::vector<Uniform> uniforms;
};

// A shader by name with its compiled forms.
class GlShader {
 public:
  GlShader(std::string name, const Shader& shader);

  // Returns the compiled form for an item's values. It is compiled when it is first needed.
  const GlProgram& ProgramFor(const DrawItem& item);
  // Returns a value of the item, of its material or, by default, of the shader. Null if none of them has it.
  const Values::Value* Find(const DrawItem& item, int value) const;

  const Shader shader;

 private:
  const GlProgram& Form(unsigned form);

  std::string name_;
  std::vector<int> optional_;
  // Compiled forms. The key has a bit for each optional value that is set.
  std::map<unsigned, std::unique_ptr<GlProgram>> programs_;
};

// The values for one call of Draw, laid out like the uniform block of the shaders.
struct GlFrame {
  glm::mat4 viewProjection;
  glm::vec4 viewpoint;  // xyz: position of the camera, w: time
  glm::vec4 ambient;    // rgb: colour, w: number of lights
  glm::vec4 fogColour;  // a: density
  glm::vec4 fogRange;   // x: distance where fog begins, y: 1 / length of its range, or 0 without fog
  std::array<glm::vec4, 4> lightDirections, lightColours;
  std::array<std::uint32_t, 4> lightLayers;

  explicit GlFrame(const View& view);
};

// Returns the shaders "Unlit", "Lit", "Glow" and "UI" with their names.
std::vector<std::pair<std::string, Shader>> BuiltInShaders();

}  // namespace engine
