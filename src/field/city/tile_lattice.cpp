#include "field/city/tile_lattice.h"

#include <algorithm>
#include <cmath>

namespace field {

template <class F>
void TileLattice::ForEachCell(glm::vec2 min, glm::vec2 max, F&& visit) const {
  const auto cell = [this](float at) {
    return std::clamp(static_cast<int>(std::floor((at / width_ + .5f) * kDiv)), 0, kDiv - 1);
  };
  for (int row = cell(min.y); row <= cell(max.y); ++row) {
    for (int column = cell(min.x); column <= cell(max.x); ++column) visit(row * kDiv + column);
  }
}

void TileLattice::Add(CityBlock& block, glm::vec2 min, glm::vec2 max) {
  if (!(min.x <= max.x && min.y <= max.y)) return;  // a block without polygons
  ForEachCell(min, max, [&](int cell) {
    if (std::ranges::find(cells_[cell], &block) == cells_[cell].end()) cells_[cell].push_back(&block);
  });
}

bool TileLattice::Touches(const glm::vec3& position, float radius) const {
  const glm::vec3 local = position - parent_->position();
  return std::max(std::abs(local.x), std::abs(local.z)) <= width_ / 2 + radius;
}

void TileLattice::Collect(const glm::vec3& position, float radius, std::vector<CityBlock*>& blocks) const {
  if (!Touches(position, radius)) return;
  const glm::vec3 local = position - parent_->position();
  const glm::vec2 at(local.x, local.z);
  ForEachCell(at - radius, at + radius,
              [&](int cell) { blocks.insert(blocks.end(), cells_[cell].begin(), cells_[cell].end()); });
}

const CityBlockBuilder* PartInCircle(const CityBlock& block, const glm::vec3& position, float radius) {
  for (const auto& [tile, builder] : block.builders()) {
    const MeshPlan* plan = builder ? builder->plan() : nullptr;
    if (plan && IsInCircle(*plan, position - builder->object().position(), radius)) return builder.get();
  }
  return nullptr;
}

}  // namespace field
