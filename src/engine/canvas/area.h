#pragma once

#include <glm/common.hpp>
#include <glm/vec2.hpp>

namespace engine {

// An axis-aligned rectangle. y points up.
struct Area {
  glm::vec2 min{0}, max{0};

  static Area At(glm::vec2 position, glm::vec2 size) { return {position, position + size}; }
  glm::vec2 size() const { return max - min; }
  float width() const { return max.x - min.x; }
  float height() const { return max.y - min.y; }
  glm::vec2 centre() const { return (min + max) * .5f; }
  bool Contains(glm::vec2 p) const { return p.x >= min.x && p.y >= min.y && p.x < max.x && p.y < max.y; }
  // Returns the point at a ratio between min (0) and max (1).
  glm::vec2 PointAt(glm::vec2 ratio) const { return min + (max - min) * ratio; }
  Area Cut(const Area& other) const {
    const glm::vec2 from = glm::max(min, other.min);
    return {from, glm::max(from, glm::min(max, other.max))};
  }
  bool operator==(const Area&) const = default;
};

}  // namespace engine
