#pragma once

#include <bitset>
#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "engine/render/material.h"
#include "engine/scene/object.h"
#include "field/world/tile_grid.h"

namespace engine {
class Camera;
class Renderer;
}  // namespace engine

namespace field {

struct Map;

void AddRasterShader(engine::Renderer& renderer);

// Shows the drawn map under the blocks: a picture a tile, finer ones over coarser ones. Patches of them that
// nobody would see are left out.
class TileBlockManager : public engine::Component {
 public:
  explicit TileBlockManager(const Map& map) : map_(map) {}

  // A tile that several ask for is shown until the last of them has let it go.
  void Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture);
  // Whether the tile has gone.
  bool Destroy(const glm::ivec3& tileCoord);
  // The map's light, what shines by itself where water is shallow, and how much darker the dark is, 0 to 1.
  void SetEnvironmentColor(const glm::vec4& color, const glm::vec4& shores = glm::vec4(0),
                           float contrast = 0) {
    environmentColor_ = color;
    shoreColor_ = shores;
    contrast_ = contrast;
  }
  // Whether land can be told from sea at this place of the world: by its picture, or as regions cover all
  // land.
  bool IsThere(const glm::vec3& place) const;
  // The camera's background is open water in the same light.
  void SetWaterBehind(bool isBehind) { isWaterBehind_ = isBehind; }
  // In this frame, something else covers all that is seen of the ground, or all land of one tile.
  void Hide() { isHidden_ = true; }
  void CoverLand(const glm::ivec3& tileCoord) { coveredLand_.push_back(tileCoord); }

  void OnEnable() override;
  void OnDisable() override { drawing_.reset(); }
  void OnUpdate() override {
    wasLandCovered_ = isHidden_ || !coveredLand_.empty();
    isHidden_ = false;
    coveredLand_.clear();
  }

 private:
  static constexpr int kPatches = 8;                 // along each side of a picture
  using Patches = std::bitset<kPatches * kPatches>;  // from its south-western corner eastwards
  struct Tile {
    std::shared_ptr<engine::Material> material;
    int users = 0;
    Patches water, land;  // that hold nothing but open water, and no water at all
    Patches shown;        // by the mesh
    std::shared_ptr<const engine::Mesh> mesh;
  };
  struct CoarseFirst {
    bool operator()(const glm::ivec3& a, const glm::ivec3& b) const {
      return std::tie(a.z, a.x, a.y) < std::tie(b.z, b.x, b.y);
    }
  };
  void Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items);
  static void FindWater(const engine::Texture& texture, Tile& tile);
  Patches HiddenOf(const glm::ivec3& tileCoord, const Tile& tile, bool isLowest) const;

  const Map& map_;
  std::map<glm::ivec3, Tile, CoarseFirst> tiles_;
  glm::vec4 environmentColor_{1}, shoreColor_{0};
  float contrast_ = 0;
  bool isHidden_ = false, isWaterBehind_ = false;
  bool wasLandCovered_ = false;  // in the last frame
  std::vector<glm::ivec3> coveredLand_;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
