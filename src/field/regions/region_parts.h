#pragma once

#include <functional>
#include <glm/vec4.hpp>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/material.h"
#include "engine/scene/ref.h"
#include "state/game/session/block_paint.h"
#include "tiles/tile_data.h"

namespace field {

struct Map;
class RegionMaterials;
struct RegionKind;

// The smaller regions in those of one layer: each in its own shape and colour. Of quarters, all are seen as
// long as the streets between them are; of others, what is painted, and of towns their borders. Shapes never
// change, and come when they are to be seen.
class RegionParts : public engine::Tracked {
 public:
  RegionParts(const Map& map, const RegionKind& kind, const RegionMaterials& materials)
      : map_(map), kind_(kind), materials_(materials) {}

  // Before each frame, for every region to be seen, with the colour of its ground.
  void Show(const std::string& region, const glm::vec4& ground, const state::BlockPaints::Inside& inside);
  // Has the shapes of a region that may soon be in sight.
  void Prepare(const std::string& region) {
    if (!std::exchange(regions_[region].isAsked, true)) Ask(region);
  }
  void Draw(int layer, std::vector<engine::DrawItem>& items) const;
  // Visits the quarters in sight. Where several share a name, the most painted one bears it.
  void ForEachQuarter(const std::function<void(const tiles::TileBlock& quarter, float share)>& visit) const;
  // Forgets those that aren't in sight.
  void DropHidden();

 private:
  // What is seen from every height, and what comes and goes with the streets.
  struct Layer {
    std::shared_ptr<const engine::Mesh> lasting, others;
  };
  // Parts that lie near each other, as most of a town lies out of sight where its streets are seen.
  struct Piece {
    Layer grounds, streets;
  };
  class Shape;
  struct Region {
    std::shared_ptr<const tiles::TileData> shapes;  // around its only place
    bool isAsked = false;
    std::vector<Piece> pieces;
    std::map<std::string_view, std::pair<const tiles::TileBlock*, float>> quarters;  // and shares, by name
    int version = -1;  // of the shares that it shows
    float night = -1;  // in whose light
    engine::Values own;
    std::uint64_t frame = 0;  // in which it was in sight
  };
  void Ask(const std::string& id);
  void Build(Region& region, const state::BlockPaints::Inside& inside) const;

  const Map& map_;
  const RegionKind& kind_;
  const RegionMaterials& materials_;
  std::map<std::string, Region> regions_;
};

}  // namespace field
