#pragma once

#include <memory>

#include "engine/geo/geo_point.h"
#include "engine/render/material.h"
#include "engine/scene/object.h"

namespace engine {
class Camera;
class Renderer;
}  // namespace engine

namespace state {
class Game;
}

namespace field {

struct Map;

void AddSparkShader(engine::Renderer& renderer);

// Where the player has painted, seen from afar: a blossom on the meadow by day, a light by night. What is
// there comes with the painted shares of the regions.
class RegionSparks : public engine::Component {
 public:
  RegionSparks(const Map& map, const state::Game& game);

  void OnEnable() override;
  void OnDisable() override { m_Drawing.reset(); }

 private:
  void Draw(std::vector<engine::DrawItem>& items);
  void Build(int level);

  const Map& m_Map;
  const state::Game& m_Game;
  std::shared_ptr<engine::Material> m_Material;
  std::shared_ptr<const engine::Mesh> m_Mesh;
  // What the mesh was built for.
  struct Version {
    int level = 0, paints = 0;
    engine::GeoPoint centre;
    bool operator==(const Version&) const = default;
  } m_Version;
  std::shared_ptr<void> m_Drawing;
};

}  // namespace field
