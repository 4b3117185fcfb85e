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

// Triangles with optional attributes, one value a vertex. Front faces run clockwise. Change the arrays, then
// call Changed. After Release only the renderer reads them, and drops them once it has a copy of its own.
struct Mesh {
  // Every frame asks thousands of meshes for these: they share a line of the cache.
  Bounds bounds;
  std::uint32_t version = 1;
  bool released = false;
  mutable std::shared_ptr<GpuResource> gpu;

  std::vector<glm::vec3> positions;
  std::vector<glm::vec3> normals;
  std::vector<glm::vec2> uvs;
  std::vector<std::uint32_t> colours;  // RGBA, red in the lowest byte
  std::vector<std::uint32_t> indices;

  void Clear();  // to be filled anew
  void RecomputeBounds();
  void Changed() { ++version; }
  void Release() { released = true; }
  void DropArrays() const;  // for the renderer
};

}  // namespace engine
