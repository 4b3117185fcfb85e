#pragma once

#include <vector>

#include "engine/canvas/area.h"
#include "engine/render/mesh.h"

namespace engine {

struct ClipVertex {
  glm::vec3 position;
  glm::vec2 uv;
  std::uint32_t colour;
};

void Append(Mesh& mesh, const ClipVertex& vertex);

// Adds the part of a triangle that lies within the area in x and y. New corners get interpolated texture
// coordinates and colours.
void AddClipped(Mesh& mesh, const ClipVertex (&triangle)[3], const Area& area);

}  // namespace engine
