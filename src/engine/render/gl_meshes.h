#pragma once

#include <epoxy/gl.h>

#include <map>
#include <memory>
#include <vector>

#include "engine/render/gl_program.h"

namespace engine {

// Ranges of numbers that are given out and taken back.
class Ranges {
 public:
  // The first number of a free range; -1 when nothing is long enough.
  int Take(int count);
  void Give(int first, int count);
  void Grow(int by) { Give(size_, by), size_ += by; }
  int size() const { return size_; }

 private:
  int size_ = 0;
  std::map<int, int> free_;  // first → count
};

// Keeps the vertices of all meshes in one buffer, so that many items go into one draw. Each use of a mesh in
// a draw has a slot: its vertices carry the number under which they find the item's data. Part of the GL
// renderer.
class GlMeshes {
 public:
  // One copy of a mesh's vertices on the card.
  struct Copy {
    int slot;
    std::vector<std::uint32_t> indices;  // into the common buffer
  };

  GlMeshes();
  ~GlMeshes();
  GlMeshes(const GlMeshes&) = delete;
  GlMeshes& operator=(const GlMeshes&) = delete;

  // The mesh's copy for its next use in this draw, up to date.
  const Copy& Use(const Mesh& mesh);
  void BeginDraw() { ++draw_; }

  // What the shaders read of a slot; sent with the next Flush where it has changed.
  void SetItem(int slot, const glm::vec4 (&data)[kItemVectors]);
  void Flush();
  // Binds the buffers, with these indices.
  void Bind(const std::vector<std::uint32_t>& indices);

 private:
  struct Vertex {
    glm::vec3 position;
    std::int8_t normal[4];
    glm::vec2 uv;
    std::uint32_t colour;
  };
  struct Store;     // what copies give back when they go, even after the renderer
  struct Resource;  // of one mesh

  void Write(const Mesh& mesh, Copy& copy, int first);
  int TakeVertices(int count);
  int TakeSlot();

  std::shared_ptr<Store> store_;
  GLuint array_ = 0, vertices_ = 0, slots_ = 0, indices_ = 0, items_ = 0;
  std::vector<glm::vec4> data_;
  int dirtyFirst_ = 0, dirtyEnd_ = 0;  // rows of slots
  std::uint64_t draw_ = 0;
};

}  // namespace engine
