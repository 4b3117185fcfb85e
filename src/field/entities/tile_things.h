#pragma once

#include <map>
#include <string>

#include "engine/scene/object.h"
#include "tiles/tile_data.h"
#include "tiles/tile_map.h"

namespace state {
class Game;
}
namespace network::records::Notes {
struct Tile;
}

namespace field {

struct Map;

// Tells the registries which spots, places and notes the map's tiles bring and take away.
class TileThings : public engine::Component {
 public:
  TileThings(const Map& map, const state::Game& game) : m_Map(map), m_Game(game) {}

  void OnStart() override;

 private:
  void Apply(const tiles::TileData& tile, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);
  void ShowNotes(const network::records::Notes::Tile& tile, const glm::ivec3& tileCoord);
  void HideNotes(const glm::ivec3& tileCoord);
  void ShowNewNotes();

  const Map& m_Map;
  const state::Game& m_Game;
  std::map<std::string, glm::ivec3> m_BlocksWithPlace;  // and the tile of the place
  tiles::TileMap<int> m_NoteTiles;                      // how many ask for it
  std::map<std::string, glm::ivec3> m_NewNotes;         // that the server hasn't answered, and their tiles
};

}  // namespace field
