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

// Draws the smaller regions inside the regions of one layer, each in its own shape and colour. Quarters are
// all visible as long as the streets between them are. Otherwise, only painted regions are visible, and the
// borders of towns. Shapes never change, and are loaded when they are first needed.
class RegionParts : public engine::Tracked {
 public:
  RegionParts(const Map& map, const RegionKind& kind, const RegionMaterials& materials)
      : map_(map), kind_(kind), materials_(materials) {}

  // Shows the parts of a region in this frame. `ground` is the colour of the region's ground.
  void Show(const std::string& region, const glm::vec4& ground, const state::BlockPaints::Inside& inside);
  // Loads the shapes of a region that may soon be in sight.
  void Prepare(const std::string& region) {
    if (!std::exchange(regions_[region].isAsked, true)) Ask(region);
  }
  void Draw(int layer, std::vector<engine::DrawItem>& items) const;
  // Calls visit(quarter, share) for the quarters in sight. If several have the same name, only for the most
  // painted one.
  void ForEachQuarter(const std::function<void(const tiles::TileBlock& quarter, float share)>& visit) const;
  // Removes the regions that aren't in sight.
  void DropHidden();

 private:
  // `lasting` is visible at every zoom, `others` only together with the streets.
  struct Layer {
    std::shared_ptr<const engine::Mesh> lasting, others;
  };
  // The meshes of parts that are near each other. They are separate, because most of a town is out of sight
  // when its streets are visible.
  struct Piece {
    Layer grounds, streets;
  };
  class Shape;
  struct Region {
    std::shared_ptr<const tiles::TileData> shapes;  // outlines, relative to the point of `places.front()`
    bool isAsked = false;
    std::vector<Piece> pieces;
    std::map<std::string_view, std::pair<const tiles::TileBlock*, float>> quarters;  // with painted shares
    int version = -1;  // version of the shares that are shown
    float night = -1;  // darkness of the colours that are shown, from 0 by day to 1 by night
    engine::Values own;
    std::uint64_t frame = 0;  // last frame in which the region was in sight
  };
  void Ask(const std::string& id);
  void Build(Region& region, const state::BlockPaints::Inside& inside) const;

  const Map& map_;
  const RegionKind& kind_;
  const RegionMaterials& materials_;
  std::map<std::string, Region> regions_;
};

}  // namespace field
