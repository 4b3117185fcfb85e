#pragma once

#include <map>
#include <string>
#include <tuple>

#include "engine/scene/object.h"
#include "network/records/notes.h"
#include "tiles/tile_data.h"

namespace App::Field::Maps {

// Tells the registries which spots, places and notes the map's tiles bring and take away.
class TileThings : public engine::Component {
 public:
  void OnStart() override;

 private:
  using Key = std::tuple<int, int, int>;

  void Apply(const Mapgeo::TileData& tile, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);
  void ShowNotes(const Network::Entity::Notes::Tile& tile, const glm::ivec3& tileCoord);
  void HideNotes(const glm::ivec3& tileCoord);

  std::map<std::string, Key> m_BlocksWithPlace;  // and the tile of the place
  std::map<Key, int> m_NoteTiles;                // how many ask for it
};

}  // namespace App::Field::Maps
