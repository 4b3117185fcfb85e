#include "engine/canvas/clip.h"

#include <array>

namespace engine {

namespace {

std::uint32_t Mix(std::uint32_t a, std::uint32_t b, float t) {
  if (a == b) return a;
  std::uint32_t mixed = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const float from = a >> shift & 0xFF, to = b >> shift & 0xFF;
    mixed |= static_cast<std::uint32_t>(from + (to - from) * t + .5f) << shift;
  }
  return mixed;
}

}  // namespace

void Append(Mesh& mesh, const ClipVertex& vertex) {
  mesh.positions.push_back(vertex.position);
  mesh.uvs.push_back(vertex.uv);
  mesh.colours.push_back(vertex.colour);
}

void AddClipped(Mesh& mesh, const ClipVertex (&triangle)[3], const Area& area) {
  // A triangle has three corners, and each of the area's four sides adds one at most.
  std::array<ClipVertex, 7> polygon, cut;
  std::copy(std::begin(triangle), std::end(triangle), polygon.begin());
  int count = 3;
  for (int side = 0; side < 4 && count > 0; ++side) {
    const int axis = side % 2;
    const auto inside = [&](const ClipVertex& v) {
      return side < 2 ? v.position[axis] - area.min[axis] : area.max[axis] - v.position[axis];
    };
    int kept = 0;
    for (int i = 0; i < count; ++i) {
      const ClipVertex &a = polygon[i], &b = polygon[(i + 1) % count];
      const float from = inside(a), to = inside(b);
      if (from >= 0) cut[kept++] = a;
      if ((from < 0) != (to < 0)) {
        const float t = from / (from - to);
        cut[kept++] = {glm::mix(a.position, b.position, t), glm::mix(a.uv, b.uv, t),
                       Mix(a.colour, b.colour, t)};
      }
    }
    std::swap(polygon, cut);
    count = kept;
  }
  const std::uint32_t first = mesh.positions.size();
  for (int i = 0; i < count; ++i) Append(mesh, polygon[i]);
  for (int i = 2; i < count; ++i) {
    mesh.indices.insert(mesh.indices.end(), {first, first + i - 1, first + i});
  }
}

}  // namespace engine
