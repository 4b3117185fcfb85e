#pragma once

#include <span>

#include "engine/render/gl_objects.h"
#include "engine/render/gl_program.h"

namespace engine {

// An item with all that decides when and with what it is drawn.
struct GlItem {
  std::pair<std::uint64_t, std::uint64_t> key;  // drawn in rising order
  const DrawItem* item = nullptr;
  const GlShader* shader = nullptr;
  const GlProgram* program = nullptr;
  bool blended = false;
};

// Draws many small items at once: each frame their vertices go into one buffer,
// already placed in the world, together with the values in which the items
// differ. A mesh with many vertices is drawn from buffers of its own.
class GlBatches {
 public:
  explicit GlBatches(std::shared_ptr<GlTrash> trash);
  ~GlBatches();

  struct Run {
    std::span<const GlItem> items;
    const GlMesh* mesh = nullptr;  // its own buffers
    std::size_t vertices = 0, indices = 0;
    std::size_t firstInput = 0, indexAt = 0;
  };
  // Cuts sorted items into runs that one draw each can do, and uploads their
  // vertices.
  std::span<const Run> Prepare(std::span<const GlItem> items);
  // The program and its uniforms are in place. Returns the number of triangles.
  std::size_t Draw(const Run& run);

 private:
  // Where one input of a program comes from: an array in the buffer, or the
  // same value for every vertex.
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
