#pragma once

#include <cstdint>
#include <glm/vec2.hpp>
#include <vector>

#include "engine/canvas/area.h"

namespace engine {

struct Vertex {
  glm::vec2 position;
  glm::vec2 uv;  // (0, 0) is the picture's lower left corner
  std::uint32_t colour;
};

// The shape of one graphic in its own space: quads as (lower left, upper left, upper right, lower right), or
// any triangles.
struct Geometry {
  std::vector<Vertex> vertices;
  std::vector<std::uint32_t> indices;

  void Clear();
  // uv.min belongs to the lower left corner, uv.max to the upper right one.
  void AddQuad(const Area& place, const Area& uv, std::uint32_t colour) {
    AddQuad(place, uv, colour, colour);
  }
  void AddQuad(const Area& place, const Area& uv, std::uint32_t left, std::uint32_t right);
  void AddQuad(const Vertex (&corners)[4]);
};

// A component that changes the geometry of the graphic on its object after the graphic has made it, for
// letter spacing or shadows. The geometry of a text has one quad for each character of its source, including
// mark-up and line feeds.
struct GeometryModifier {
  virtual ~GeometryModifier() = default;
  virtual void Modify(Geometry& geometry) = 0;
};

}  // namespace engine
