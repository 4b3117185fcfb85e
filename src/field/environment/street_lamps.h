#pragma once

#include <memory>
#include <vector>

#include "engine/render/draw_source.h"
#include "engine/scene/object.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace field {

struct Map;

// Draws lamps along the streets, which means around every block. They are lit by night.
class StreetLamps : public engine::Component {
 public:
  explicit StreetLamps(const Map& map) : map_(map) {}

  // Returns the places of the lamps around a block, relative to the middle of its tile.
  static std::vector<glm::vec3> PlacesAround(const tiles::TileBlock& block);

  void OnStart() override;

 private:
  struct Lamps {  // the lamps of one block
    std::string blockId;
    std::shared_ptr<engine::Mesh> posts, shadows, light;
  };
  void Draw(const glm::vec3& eye, std::vector<engine::DrawItem>& items);

  const Map& map_;
  tiles::TileMap<std::vector<Lamps>> tiles_;
  std::shared_ptr<engine::Material> light_;
  std::shared_ptr<void> drawing_;
};

}  // namespace field
