#pragma once

#include <glm/vec4.hpp>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/render/material.h"
#include "engine/scene/ref.h"
#include "state/game/session/block_paint.h"
#include "tiles/tile_data.h"

namespace field {

struct Map;
class RegionMaterials;

// What is painted of the smaller regions in those of one layer: each in its own shape, and in the colour that
// it has on its own layer. Shapes never change, and come once anything in their region is painted.
class RegionParts : public engine::Tracked {
 public:
  RegionParts(const Map& map, const RegionMaterials& materials) : m_Map(map), m_Materials(materials) {}

  // Before each frame, for every region in sight: where its middle is, and the colour of its ground.
  void Show(const std::string& region, const engine::GeoPoint& middle, const glm::vec4& ground,
            const state::BlockPaints::Inside& inside);
  void Draw(int layer, std::vector<engine::DrawItem>& items) const;
  // Forgets those that aren't in sight.
  void DropHidden();

 private:
  struct Region {
    std::shared_ptr<const tiles::TileData> shapes;
    bool isAsked = false;
    engine::GeoPoint middle;
    std::shared_ptr<const engine::Mesh> mesh;
    int version = -1;  // of the shares that it shows
    float night = -1;  // in whose light
    engine::Values own;
    std::uint64_t frame = 0;  // in which it was in sight
  };
  void Ask(const std::string& id);
  static void Build(Region& region, const state::BlockPaints::Inside& inside);

  const Map& m_Map;
  const RegionMaterials& m_Materials;
  std::map<std::string, Region> m_Regions;
};

}  // namespace field
