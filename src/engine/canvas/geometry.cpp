#include "engine/canvas/geometry.h"

namespace engine {

void Geometry::Clear() {
  vertices.clear();
  indices.clear();
}

void Geometry::AddQuad(const Vertex (&corners)[4]) {
  const std::uint32_t first = vertices.size();
  vertices.insert(vertices.end(), std::begin(corners), std::end(corners));
  for (std::uint32_t i : {0, 1, 2, 2, 3, 0}) indices.push_back(first + i);
}

void Geometry::AddQuad(const Area& place, const Area& uv, std::uint32_t left, std::uint32_t right) {
  AddQuad({{place.min, uv.min, left},
           {{place.min.x, place.max.y}, {uv.min.x, uv.max.y}, left},
           {place.max, uv.max, right},
           {{place.max.x, place.min.y}, {uv.max.x, uv.min.y}, right}});
}

}  // namespace engine
