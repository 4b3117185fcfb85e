#pragma once

#include <map>
#include <string>

#include "engine/scene/object.h"
#include "network/records/notes.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace App::Field::Maps {

// Tells the registries which spots, places and notes the map's tiles bring and take away.
class TileThings : public engine::Component {
 public:
  void OnStart() override;

 private:
  void Apply(const Mapgeo::TileData& tile, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);
  void ShowNotes(const Network::Entity::Notes::Tile& tile, const glm::ivec3& tileCoord);
  void HideNotes(const glm::ivec3& tileCoord);

  std::map<std::string, glm::ivec3> m_BlocksWithPlace;  // and the tile of the place
  TileMap<int> m_NoteTiles;                             // how many ask for it
};

}  // namespace App::Field::Maps
