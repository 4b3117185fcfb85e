#pragma once

#include <array>
#include <cstdint>
#include <glm/mat4x4.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>
#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/render/material.h"

namespace engine {

// Where drawing goes: the screen where both are empty, else textures made by Texture::Drawn. Two targets may
// share one depth texture.
struct Target {
  std::shared_ptr<Texture> colour, depth;
  bool isScreen() const { return colour == nullptr && depth == nullptr; }
  glm::ivec2 size() const;
};

enum class Clear { Nothing, Depth, Colour };  // colour clears depth too

struct Lighting {
  struct Source {
    glm::vec3 direction{0, -1, 0};  // in which it shines
    glm::vec3 colour{0};
    std::uint32_t layers = 0;
    float softness = 0;  // how far it reaches around things, 0 to 1
  };
  std::array<Source, 4> sources;
  glm::vec3 ambient{1};
  glm::vec3 fogColour{1};
  float fogStart = 0, fogEnd = 0;  // distances from the viewpoint; equal: no fog
};

// A viewpoint as the renderer needs it. Camera makes one each frame.
struct View {
  glm::mat4 view{1}, projection{1};
  glm::vec4 viewport{0, 0, 1, 1};  // the part of the target: left, bottom, width, height, each 0..1
  Target target;
  Clear clear = Clear::Nothing;
  glm::vec4 background{0, 0, 0, 1};
  Lighting lighting;
  float time = 0;
};

// Fills `to` with a picture, through a material that gets it as "_MainTex"; without one it is copied. An
// empty `from` is what stands in the target that was drawn into last.
struct Command {
  std::shared_ptr<Texture> from;
  Target to;
  std::shared_ptr<const Material> through;
};
using CommandList = std::vector<Command>;

// A shader in GLSL ES 3.00, without the #version line.
//   Vertex part: has vec3 position and normal (in the world), vec3 local (as in the mesh), vec2 uv and vec4
//   colour (white where the mesh has none); Lit(normal) is the scene's light there. Calls Project(position).
//   Fragment part: writes vec4 pixel; Fogged(rgb) mixes in the fog.
// Values of materials reach both by name. Declared "in" in the vertex part, "in vec4 _Color;", they may
// differ between the items of one draw; declared "uniform" in either part, each difference costs a draw.
struct Shader {
  enum class Blend {
    ByQueue,  // opaque below queue 2500
    Never,
    Alpha,
    Add,
  };
  std::string vertex, fragment;
  Blend blend = Blend::ByQueue;
  bool depth = true;       // off: drawn in the order of the list, over everything before
  bool bothSides = false;  // else only front faces
  // Names of values for which a form of its own is compiled: where "_MainTex" is set, HAS_MainTex is defined.
  std::vector<std::string> optional;
  Values defaults;  // for what neither item nor material sets; otherwise 0, and white for a texture
};

// Draws items and copies pictures. One form draws with OpenGL ES, the other one nowhere.
class Renderer {
 public:
  // What was done in a frame.
  struct Count {
    std::size_t items = 0, triangles = 0, draws = 0, commands = 0;
  };

  virtual ~Renderer() = default;
  // Replaces one of the same name. Throws std::runtime_error with the compiler's words.
  virtual void AddShader(const std::string& name, const Shader& shader) = 0;
  // Sorts the items by queue and order, and draws them in few batches.
  virtual void Draw(const View& view, std::span<const DrawItem> items) = 0;
  virtual void Run(const CommandList& commands) = 0;
  // The colours of a target, for tests and screenshots: it waits for the drawing to end.
  virtual std::shared_ptr<Texture> Read(const Target& target = {}) = 0;
  virtual void EndFrame() { lastFrame_ = std::exchange(count_, {}); }
  const Count& lastFrame() const { return lastFrame_; }

 protected:
  Count count_;

 private:
  Count lastFrame_;
};

std::unique_ptr<Renderer> MakeNullRenderer();
// Needs a current OpenGL ES 3.0 context, which Window makes.
std::unique_ptr<Renderer> MakeGlRenderer();

}  // namespace engine
