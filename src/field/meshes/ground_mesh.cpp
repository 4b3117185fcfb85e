#include "field/meshes/ground_mesh.h"

#include <algorithm>
#include <span>
#include <utility>

namespace field {
namespace {

constexpr std::size_t kChunkVertices = 30'000;

// Returns a mesh with only the vertices that the triangles use, in the order of their first use.
MeshData CutOut(const std::vector<glm::vec3>& vertices, std::span<const int> triangles) {
  constexpr std::uint32_t unused = -1;
  MeshData mesh;
  mesh.triangles.reserve(triangles.size());
  std::vector<std::uint32_t> numbers(vertices.size(), unused);
  for (int old : triangles) {
    if (numbers[old] == unused) {
      numbers[old] = static_cast<std::uint32_t>(mesh.vertices.size());
      mesh.vertices.push_back(vertices[old]);
    }
    mesh.triangles.push_back(numbers[old]);
  }
  return mesh;
}

}  // namespace

std::vector<MeshData> CreateGrounds(const MeshPlan& plan, bool keepEmpty) {
  std::vector<MeshData> grounds;
  const auto add = [&](MeshData mesh) {
    if (keepEmpty || mesh.vertices.size() >= 3) grounds.push_back(std::move(mesh));
  };
  if (plan.vertices.size() < kChunkVertices) {
    add({plan.vertices, {}, {plan.triangles.begin(), plan.triangles.end()}});
    return grounds;
  }
  const std::span<const int> triangles(plan.triangles);
  const std::size_t chunks = plan.vertices.size() / kChunkVertices + 1;
  const std::size_t length = triangles.size() / (3 * chunks) * 3 + 3;
  for (std::size_t start = 0; start < triangles.size(); start += length) {
    add(CutOut(plan.vertices, triangles.subspan(start, std::min(length, triangles.size() - start))));
  }
  return grounds;
}

}  // namespace field
