#pragma once

#include <array>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

#include "field/blocks/city_block.h"

namespace field {

// The blocks of one loaded tile by where they lie: four by four cells, so that a question about the player's
// circle looks at a few blocks instead of all. The tile's object stands at its centre and carries the
// builders.
class TileLattice {
 public:
  static constexpr int kDiv = 4;

  TileLattice(engine::Object& parent, float width) : parent_(parent), width_(width) {}

  engine::Object& parent() const { return *parent_; }
  float width() const { return width_; }

  // Into every cell that the bounds touch; they are relative to the tile's centre.
  void Add(CityBlock& block, glm::vec2 min, glm::vec2 max);
  // Whether the square around a point in the world overlaps the tile.
  bool Touches(const glm::vec3& position, float radius) const;
  // Appends the blocks of all cells that this square overlaps. A block may come several times.
  void Collect(const glm::vec3& position, float radius, std::vector<CityBlock*>& blocks) const;

 private:
  template <class F>
  void ForEachCell(glm::vec2 min, glm::vec2 max, F&& visit) const;

  engine::Ref<engine::Object> parent_;
  float width_;
  std::array<std::vector<CityBlock*>, kDiv * kDiv> cells_;
};

// The first part of a block that reaches into a circle, of those whose meshes are built.
const CityBlockBuilder* PartInCircle(const CityBlock& block, const glm::vec3& position, float radius);
inline bool IsInCircle(const CityBlock& block, const glm::vec3& position, float radius) {
  return PartInCircle(block, position, radius) != nullptr;
}

}  // namespace field
