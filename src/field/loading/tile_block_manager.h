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

// Shows the drawn map under the blocks, with one picture per tile and finer pictures over coarser ones.
// Patches that nobody would see aren't drawn.
class TileBlockManager : public engine::Component {
 public:
  explicit TileBlockManager(const Map& map) : map_(map) {}

  // Shows the picture of a tile. It stays until Destroy has been called as often as Create.
  void Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture);
  // Ends one use of a tile's picture. Returns whether the picture has been removed.
  bool Destroy(const glm::ivec3& tileCoord);
  // Sets the light on the map and on its land, the glow of shallow water, and how much dark colours are
  // darkened further, 0 to 1.
  void SetEnvironmentColor(const glm::vec4& color, const glm::vec4& land, const glm::vec4& shores,
                           float contrast) {
    environmentColor_ = color;
    landColor_ = land;
    shoreColor_ = shores;
    contrast_ = contrast;
  }
  // Whether land can be told from sea at a place in the world, because the place has a picture or because
  // regions cover all land.
  bool IsThere(const glm::vec3& place) const;
  // Whether the map shows water at a place in the world.
  bool IsWater(const glm::vec3& place) const;
  // Sets whether the camera's background has the colour of open water, so that the water needn't be drawn.
  void SetWaterBehind(bool isBehind) { isWaterBehind_ = isBehind; }
  // Leave out the whole map, or the land of one tile, for this frame, because something else covers it.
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
  static constexpr int kPatches = 8;                 // patches along each side of a picture
  using Patches = std::bitset<kPatches * kPatches>;  // one bit per patch, row by row from the south-west
  struct Tile {
    std::shared_ptr<engine::Material> material;
    std::shared_ptr<const engine::Texture> picture;
    int users = 0;
    Patches water, land;                       // patches that are only open water, and only land
    Patches covered;                           // patches under finer pictures
    std::shared_ptr<const engine::Mesh> mesh;  // the Square of `side` and `shown`
    int side = 0;
    Patches shown;
  };
  struct CoarseFirst {
    bool operator()(const glm::ivec3& a, const glm::ivec3& b) const {
      return std::tie(a.z, a.x, a.y) < std::tie(b.z, b.x, b.y);
    }
  };
  void Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items);
  static std::shared_ptr<const engine::Mesh> Square(int side, const Patches& shown);
  static void FindWater(const engine::Texture& texture, Tile& tile);
  void FindCovered();
  static glm::ivec2 PlaceOf(int patch, const glm::ivec3& tileCoord);  // as if the patch was a tile
  Patches HiddenOf(const glm::ivec3& tileCoord, const Tile& tile, bool isLowest) const;

  const Map& map_;
  std::map<glm::ivec3, Tile, CoarseFirst> tiles_;
  bool hasChanged_ = false;  // whether tiles were added or removed since the last frame
  glm::vec4 environmentColor_{1}, landColor_{1}, shoreColor_{0};
  float contrast_ = 0;
  bool isHidden_ = false, isWaterBehind_ = false;
  bool wasLandCovered_ = false;  // whether land was covered in the last frame
  std::vector<glm::ivec3> coveredLand_;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
