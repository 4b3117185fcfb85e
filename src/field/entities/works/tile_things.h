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
  std::map<std::string, glm::ivec3> blocksWithPlace_;  // and the tile of the place
  tiles::TileMap<int> noteTiles_;                      // how many ask for it
  std::map<std::string, glm::ivec3> newNotes_;         // that the server hasn't answered, and their tiles
};

}  // namespace field
