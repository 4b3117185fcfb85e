#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <memory>
#include <vector>

namespace engine {

struct GpuResource;

struct Bounds {
  glm::vec3 min{0}, max{0};
  glm::vec3 centre() const { return (min + max) * .5f; }
  glm::vec3 extent() const { return (max - min) * .5f; }
};

// A mesh of triangles, with optional attributes for each vertex. Seen from the front, corners run clockwise.
// Call Changed after changing the arrays. After Release, only the renderer reads them, and it drops them once
// it has its own copy.
struct Mesh {
  // Every frame reads these members of thousands of meshes, so they share a cache line.
  Bounds bounds;
  std::uint32_t version = 1;
  bool released = false;
  mutable std::shared_ptr<GpuResource> gpu;

  std::vector<glm::vec3> positions;
  std::vector<glm::vec3> normals;
  std::vector<glm::vec2> uvs;
  std::vector<std::uint32_t> colours;  // RGBA, red in the lowest byte
  std::vector<std::uint32_t> indices;

  void Clear();
  void RecomputeBounds();
  void Changed() { ++version; }
  void Release() { released = true; }
  void DropArrays() const;  // only for the renderer
};

}  // namespace engine
