#pragma once

#include <memory>
#include <vector>

#include "field/blocks/block_renderer.h"
#include "field/queues/build_queue.h"
#include "field/regions/region_materials.h"
#include "tiles/tile_data.h"

namespace engine {
class Frustum;
}

namespace field {

struct Map;
class SeenGround;

// What one tile holds of a region: its ground, its borders, and the area that takes taps. It stands where the
// tile's object stands, and is built when its turn comes.
class RegionPiece : public engine::Tracked, public IBuilder {
 public:
  struct Place {
    const engine::Object& tile;
    float tileWidth;
  };
  RegionPiece(const Map& map, const RegionKind& kind, const RegionMaterials& materials, const Place& place,
              std::shared_ptr<const tiles::TileBlock> block);
  ~RegionPiece() override;

  std::size_t Build() override;

  void SetVisible(bool ground, bool edge);
  void SetColours(const glm::vec4& ground, const glm::vec4& edge);
  // Whether its ground may be in the picture of this frame.
  bool IsIn(const engine::Frustum& picture) const;
  // Its ground hides what lies below it.
  bool isSolid() const { return block_ == nullptr && groundColour_.a == 1; }
  void Cover(SeenGround& seen) const;
  // A point around the middle of the tile, in units of the world.
  bool Contains(const glm::vec3& point) const;
  bool ContainsPlace(const glm::vec3& world) const {
    return Contains(place_.tile.InverseTransformPoint(world));
  }

 private:
  class Renderer : public BlockRenderer {
   public:
    using BlockRenderer::BlockRenderer;
    void SetColour(const glm::vec4& colour) { values_.Set(engine::ValueId("_Color"), colour); }
  };
  using Renderers = std::vector<std::unique_ptr<Renderer>>;
  Renderers MakeRenderers(const std::vector<MeshData>& meshes,
                          const std::shared_ptr<engine::Material>& material) const;
  void Show();
  void Colour();

  const Map& map_;
  const RegionKind& kind_;
  const RegionMaterials& materials_;
  const Place place_;
  std::shared_ptr<const tiles::TileBlock> block_;  // while it waits to be built
  MeshPlan plan_;
  Renderers grounds_, edges_;
  bool groundVisible_ = false, edgeVisible_ = false;
  glm::vec4 groundColour_{0}, edgeColour_{0};
};

}  // namespace field
