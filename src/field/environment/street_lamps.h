#pragma once

#include <memory>
#include <vector>

#include "engine/render/scene_drawer.h"
#include "engine/scene/object.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace field {

struct Map;

// Lamps along the streets, that is around every block. They are lit as the time of day says.
class StreetLamps : public engine::Component {
 public:
  explicit StreetLamps(const Map& map) : m_Map(map) {}

  // Where they stand around a block, seen from the middle of its tile.
  static std::vector<glm::vec3> PlacesAround(const tiles::TileBlock& block);

  void OnStart() override;

 private:
  struct Lamps {  // of one block
    std::string blockId;
    std::shared_ptr<engine::Mesh> posts, shadows, light;
  };
  void Draw(const glm::vec3& eye, std::vector<engine::DrawItem>& items);

  const Map& m_Map;
  tiles::TileMap<std::vector<Lamps>> m_Tiles;
  std::shared_ptr<engine::Material> m_Light;
  std::shared_ptr<void> m_Drawing;
};

}  // namespace field
