#pragma once

#include <span>

#include "engine/render/gl_objects.h"
#include "engine/render/gl_program.h"

namespace engine {

// A DrawItem with the data that decides when and with which program it is drawn.
struct GlItem {
  std::pair<std::uint64_t, std::uint64_t> key;  // drawn in ascending order
  const DrawItem* item = nullptr;
  const GlShader* shader = nullptr;
  const GlProgram* program = nullptr;
  bool blended = false;
};

// GlBatches draws many small items together. Each frame, their vertices are written to one buffer, in world
// coordinates and with the values in which the items differ. A mesh with many vertices is drawn from its own
// buffers.
class GlBatches {
 public:
  explicit GlBatches(std::shared_ptr<GlTrash> trash);
  ~GlBatches();

  struct Run {
    std::span<const GlItem> items;
    const GlMesh* mesh = nullptr;  // a mesh with its own buffers, or null
    std::size_t vertices = 0, indices = 0;
    std::size_t firstInput = 0, indexAt = 0;
  };
  // Splits sorted items into runs that need one draw call each, and uploads their vertices.
  std::span<const Run> Prepare(std::span<const GlItem> items);
  // Draws a run whose program and uniforms are already set. Returns the number of triangles.
  std::size_t Draw(const Run& run);

 private:
  // The source of one input of a program: an array in the buffer, or the same value for every vertex.
  struct Input {
    bool isArray = false;
    std::size_t at = 0;
    glm::vec4 value{0};
  };

  void Plan(Run& run);
  Input PlanInput(const Run& run, const GlProgram::Input& input);
  void Write(const Run& run, std::byte* vertices, std::uint32_t* indices) const;

  std::shared_ptr<GlTrash> trash_;
  GLuint vertexBuffer_ = 0, indexBuffer_ = 0;
  std::vector<Run> runs_;
  std::vector<Input> inputs_;
  std::size_t vertexBytes_ = 0, indexCount_ = 0;
};

}  // namespace engine
