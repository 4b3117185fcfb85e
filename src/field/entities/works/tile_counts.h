#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "tiles/tile_map.h"

namespace field {

// Which loaded tiles list a thing: it stays on the field until the last of them has gone.
class TileCounts {
 public:
  void Attach(const glm::ivec3& tile, const std::string& id) {
    if (m_Tiles[tile].insert(id).second) ++m_Counts[id];
  }
  bool IsListed(const std::string& id) const { return m_Counts.contains(id); }
  // True when no other tile lists it.
  bool Detach(const glm::ivec3& tile, const std::string& id) {
    const auto listed = m_Tiles.find(tile);
    if (listed == m_Tiles.end() || listed->second.erase(id) == 0) return false;
    const auto count = m_Counts.find(id);
    if (--count->second > 0) return false;
    m_Counts.erase(count);
    return true;
  }
  // Things that no other tile lists.
  std::vector<std::string> Remove(const glm::ivec3& tile) {
    std::vector<std::string> gone;
    const auto listed = m_Tiles.find(tile);
    if (listed == m_Tiles.end()) return gone;
    for (const std::string& id : std::set(listed->second)) {
      if (Detach(tile, id)) gone.push_back(id);
    }
    m_Tiles.erase(listed);
    return gone;
  }

 private:
  tiles::TileMap<std::set<std::string>> m_Tiles;
  std::map<std::string, int> m_Counts;
};

}  // namespace field
