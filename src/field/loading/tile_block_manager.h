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
  explicit TileBlockManager(const Map& map) : m_Map(map) {}

  // A tile that several ask for is shown until the last of them has let it go.
  void Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture);
  // Whether the tile has gone.
  bool Destroy(const glm::ivec3& tileCoord);
  // The light on it, what shines by itself where water is shallow, and how much darker the dark is, 0 to 1.
  void SetEnvironmentColor(const glm::vec4& color, const glm::vec4& shores = glm::vec4(0),
                           float contrast = 0) {
    m_EnvironmentColor = color;
    m_ShoreColor = shores;
    m_Contrast = contrast;
  }
  // Whether land can be told from sea at this place of the world: by its picture, or as regions cover all
  // land.
  bool IsThere(const glm::vec3& place) const;
  // The camera's background is open water in the same light.
  void SetWaterBehind(bool isBehind) { m_IsWaterBehind = isBehind; }
  // In this frame, something else covers all that is seen of the ground, or all land of one tile.
  void Hide() { m_IsHidden = true; }
  void CoverLand(const glm::ivec3& tileCoord) { m_CoveredLand.push_back(tileCoord); }

  void OnEnable() override;
  void OnDisable() override { m_Drawing.reset(); }
  void OnUpdate() override {
    m_WasLandCovered = m_IsHidden || !m_CoveredLand.empty();
    m_IsHidden = false;
    m_CoveredLand.clear();
  }

 private:
  static constexpr int kPatches = 8;                 // along each side of a picture
  using Patches = std::bitset<kPatches * kPatches>;  // from its south-western corner eastwards
  struct Work {
    std::shared_ptr<engine::Material> material;
    int referenceCounter = 0;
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
  static void FindWater(const engine::Texture& texture, Work& work);
  Patches HiddenOf(const glm::ivec3& tileCoord, const Work& work, bool isLowest) const;

  const Map& m_Map;
  std::map<glm::ivec3, Work, CoarseFirst> m_WorkDictionary;
  glm::vec4 m_EnvironmentColor{1}, m_ShoreColor{0};
  float m_Contrast = 0;
  bool m_IsHidden = false, m_IsWaterBehind = false;
  bool m_WasLandCovered = false;  // in the last frame
  std::vector<glm::ivec3> m_CoveredLand;
  std::shared_ptr<void> m_Drawing;
};

}  // namespace field
