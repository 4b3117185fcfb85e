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

// Draws one tile's part of a region, with its ground and borders, and finds points in it. It is placed at the
// tile's object, and built when the build queue reaches it.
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
  // Whether the ground of this piece may be in the picture of this frame.
  bool IsIn(const engine::Frustum& picture) const;
  // Whether the ground of this piece hides everything below it.
  bool isSolid() const { return block_ == nullptr && groundColour_.a == 1; }
  void Cover(SeenGround& seen) const;
  // Whether a point is in this part. The point is relative to the middle of the tile, in units of the world.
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
  std::shared_ptr<const tiles::TileBlock> block_;  // null once the meshes are built
  MeshPlan plan_;
  Renderers grounds_, edges_;
  bool groundVisible_ = false, edgeVisible_ = false;
  glm::vec4 groundColour_{0}, edgeColour_{0};
};

}  // namespace field
