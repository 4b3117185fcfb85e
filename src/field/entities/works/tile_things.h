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

// Adds the spots, places and notes of the map's tiles to the registries, and removes them with the tiles.
class TileThings : public engine::Component {
 public:
  TileThings(const Map& map, const state::Game& game) : map_(map), game_(game) {}

  void OnStart() override;

 private:
  void Apply(const tiles::TileData& tile, const glm::ivec3& tileCoord);
  void Destroy(const glm::ivec3& tileCoord);
  void ShowNotes(const network::records::Notes::Tile& tile, const glm::ivec3& tileCoord);
  void HideNotes(const glm::ivec3& tileCoord);
  void ShowNewNotes();

  const Map& map_;
  const state::Game& game_;
  std::map<std::string, glm::ivec3> blocksWithPlace_;  // ids of blocks, with the tile of their place
  tiles::TileMap<int> noteTiles_;                      // how often each tile is in use
  std::map<std::string, glm::ivec3> newNotes_;  // ids that the server hasn't confirmed yet, with their tiles
};

}  // namespace field
