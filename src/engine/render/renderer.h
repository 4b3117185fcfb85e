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

// The destination of drawing: the screen if both textures are null, otherwise textures made by
// Texture::Drawn. Two targets may share one depth texture.
struct Target {
  std::shared_ptr<Texture> colour, depth;
  bool isScreen() const { return colour == nullptr && depth == nullptr; }
  glm::ivec2 size() const;
};

enum class Clear { Nothing, Depth, Colour };  // Colour also clears the depth

struct Lighting {
  struct Source {
    glm::vec3 direction{0, -1, 0};  // the direction in which the light shines
    glm::vec3 colour{0};
    std::uint32_t layers = 0;
    float softness = 0;  // how far the light reaches around objects, 0 to 1
  };
  std::array<Source, 4> sources;
  glm::vec3 ambient{1};
  glm::vec3 fogColour{1};
  float fogDensity = 1;            // where the fog ends, 0 to 1
  float fogStart = 0, fogEnd = 0;  // distances from the viewpoint; equal: no fog
};

// What a camera sees and where it is drawn. Camera makes a new View in each frame.
struct View {
  glm::mat4 view{1}, projection{1};
  glm::vec4 viewport{0, 0, 1, 1};  // the part of the target: left, bottom, width, height, each 0..1
  Target target;
  Clear clear = Clear::Nothing;
  glm::vec4 background{0, 0, 0, 1};
  Lighting lighting;
  float time = 0;
};

// Draws the picture `from` into all of `to`, with the material `through`, which gets it as "_MainTex".
// Without a material, it is copied. Without `from`, the picture is that of the target that was drawn into
// last.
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
// Both parts can use the values of materials by name. Values that the vertex part declares as "in", such as
// "in vec4 _Color;", may differ between the items of one draw call. Values declared as "uniform" in either
// part cost another draw call for each difference.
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
  bool bothSides = false;  // false: only front faces
  // Names of values for which a separate form is compiled: if "_MainTex" is set, HAS_MainTex is defined.
  std::vector<std::string> optional;
  Values defaults;  // for values that neither item nor material has; without a default, 0 or a white texture
};

// Renderer draws items and copies pictures. One implementation uses OpenGL ES, the other one draws nothing.
class Renderer {
 public:
  // Amounts of work in one frame.
  struct Count {
    std::size_t items = 0, triangles = 0, draws = 0, commands = 0;
  };

  virtual ~Renderer() = default;
  // Adds a shader, or replaces the one of this name. Throws std::runtime_error with the compiler's message.
  virtual void AddShader(const std::string& name, const Shader& shader) = 0;
  // Sorts the items by queue and order, and draws them in few batches.
  virtual void Draw(const View& view, std::span<const DrawItem> items) = 0;
  virtual void Run(const CommandList& commands) = 0;
  // Returns the colours of a target, for tests and screenshots. It is slow, as it waits for the drawing to
  // end.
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
