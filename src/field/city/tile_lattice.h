#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "field/blocks/city_block.h"

namespace field {

// Sorts the blocks of one loaded tile into four by four cells, so that a search around the player looks at a
// few blocks instead of all. The tile's object is at its centre, and is the parent of the builders' objects.
class TileLattice {
 public:
  static constexpr int kDiv = 4;

  TileLattice(engine::Object& parent, float width) : parent_(parent), width_(width) {}

  engine::Object& parent() const { return *parent_; }
  float width() const { return width_; }

  // Adds the block to every cell that its bounds touch. The bounds are relative to the tile's centre.
  void Add(CityBlock& block, glm::vec2 min, glm::vec2 max);
  // Whether the square around a point in the world overlaps the tile.
  bool Touches(const glm::vec3& position, float radius) const;
  // Appends the blocks of all cells that the square around a point overlaps. A block may come several times.
  void Collect(const glm::vec3& position, float radius, std::vector<CityBlock*>& blocks) const;

 private:
  template <class F>
  void ForEachCell(glm::vec2 min, glm::vec2 max, F&& visit) const;

  engine::Ref<engine::Object> parent_;
  float width_;
  std::array<std::vector<CityBlock*>, kDiv * kDiv> cells_;
};

// Returns the first part of a block that reaches into a circle and whose meshes are built, or null.
const CityBlockBuilder* PartInCircle(const CityBlock& block, const glm::vec3& position, float radius);
inline bool IsInCircle(const CityBlock& block, const glm::vec3& position, float radius) {
  return PartInCircle(block, position, radius) != nullptr;
}

}  // namespace field
