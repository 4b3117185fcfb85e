#pragma once

#include <map>
#include <memory>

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

// Shows the drawn map under the blocks: a picture a tile, finer ones over coarser ones.
class TileBlockManager : public engine::Component {
 public:
  explicit TileBlockManager(const Map& map) : m_Map(map) {}

  // A tile that several ask for is shown until the last of them has let it go.
  void Create(const glm::ivec3& tileCoord, std::shared_ptr<engine::Texture> texture);
  // Whether the tile has gone.
  bool Destroy(const glm::ivec3& tileCoord);
  // The light on it, and what shines by itself where water is shallow.
  void SetEnvironmentColor(const glm::vec4& color, const glm::vec4& shores = glm::vec4(0)) {
    m_EnvironmentColor = color;
    m_ShoreColor = shores;
  }
  // Something else covers all that is seen of the ground in this frame.
  void Hide() { m_IsHidden = true; }

  void OnEnable() override;
  void OnDisable() override { m_Drawing.reset(); }
  void OnUpdate() override { m_IsHidden = false; }

 private:
  struct Work {
    std::shared_ptr<engine::Material> material;
    int referenceCounter = 0;
  };
  struct CoarseFirst {
    bool operator()(const glm::ivec3& a, const glm::ivec3& b) const {
      return std::tie(a.z, a.x, a.y) < std::tie(b.z, b.x, b.y);
    }
  };
  void Draw(const engine::Camera& camera, std::vector<engine::DrawItem>& items) const;

  const Map& m_Map;
  std::map<glm::ivec3, Work, CoarseFirst> m_WorkDictionary;
  glm::vec4 m_EnvironmentColor{1}, m_ShoreColor{0};
  bool m_IsHidden = false;
  std::shared_ptr<void> m_Drawing;
};

}  // namespace field
