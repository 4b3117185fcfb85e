#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "tiles/tile_map.h"

namespace field {

// Remembers which loaded tiles list each thing. A thing stays on the map until the last of its tiles is
// removed.
class TileCounts {
 public:
  void Attach(const glm::ivec3& tile, const std::string& id) {
    if (tiles_[tile].insert(id).second) ++counts_[id];
  }
  bool IsListed(const std::string& id) const { return counts_.contains(id); }
  // Removes a thing from the list of a tile. Returns true if no other tile lists it.
  bool Detach(const glm::ivec3& tile, const std::string& id) {
    const auto listed = tiles_.find(tile);
    if (listed == tiles_.end() || listed->second.erase(id) == 0) return false;
    const auto count = counts_.find(id);
    if (--count->second > 0) return false;
    counts_.erase(count);
    return true;
  }
  // Removes a tile, and returns the things that no other tile lists.
  std::vector<std::string> Remove(const glm::ivec3& tile) {
    std::vector<std::string> gone;
    const auto listed = tiles_.find(tile);
    if (listed == tiles_.end()) return gone;
    for (const std::string& id : std::set(listed->second)) {
      if (Detach(tile, id)) gone.push_back(id);
    }
    tiles_.erase(listed);
    return gone;
  }

 private:
  tiles::TileMap<std::set<std::string>> tiles_;
  std::map<std::string, int> counts_;
};

}  // namespace field
