#include "engine/render/mesh.h"

#include <glm/common.hpp>

namespace engine {

void Mesh::Clear() {
  positions.clear();
  normals.clear();
  uvs.clear();
  colours.clear();
  indices.clear();
  Changed();
}

void Mesh::RecomputeBounds() {
  bounds = {};
  if (positions.empty()) return;
  bounds = {positions.front(), positions.front()};
  for (const glm::vec3& p : positions) {
    bounds.min = glm::min(bounds.min, p);
    bounds.max = glm::max(bounds.max, p);
  }
}

void Mesh::DropArrays() const {
  // The arrays aren't part of the mesh's logical state any more, as nobody reads them after Release.
  Mesh& self = const_cast<Mesh&>(*this);
  self.positions = self.normals = {};
  self.uvs = {};
  self.colours = self.indices = {};
}

}  // namespace engine
