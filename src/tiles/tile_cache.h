#pragma once

#include <algorithm>
#include <cstddef>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "tiles/convert.h"

namespace tiles {

// Caches the latest tiles of one layer by tile id, oldest first, so that scrolling back and forth loads
// nothing twice. T is a shared pointer: an evicted object stays valid for those who still use it. An entry
// stored with `isUsed` counts its users and is evicted only when it has none. Main thread only.
template <class T>
class TileCache {
 public:
  explicit TileCache(std::size_t cacheSize = 8) : cacheSize_(cacheSize) {}

  // Returns null if the tile is missing.
  T Find(const glm::ivec3& tileCoord) const { return Find(CalcTileID(tileCoord)); }
  T Find(std::string_view uniqId) const {
    const auto entry = Entry(entries_, uniqId);
    return entry == entries_.end() ? T{} : entry->content;
  }

  // Adds a tile. If the cache already has it, the tile keeps its object and its place, and `isUsed` adds one
  // user.
  void Cache(const glm::ivec3& tileCoord, T content, bool isUsed = false) {
    std::string uniqId = CalcTileID(tileCoord);
    const auto entry = Entry(entries_, uniqId);
    if (entry != entries_.end()) {
      entry->users += isUsed;
      return;
    }
    // The cache outgrows its size while all entries are in use. Removing two for each new one shrinks it
    // again.
    for (int i = 0; i < (isUsed ? 2 : 1); ++i) {
      if (entries_.size() >= cacheSize_) RemoveOldestUnused();
    }
    entries_.push_back({std::move(uniqId), isUsed ? 1 : 0, std::move(content)});
  }

  // Removes one user from the tile.
  void GiveBack(std::string_view uniqId) {
    const auto entry = Entry(entries_, uniqId);
    if (entry != entries_.end()) --entry->users;
  }

  void RemoveOldestUnused() {
    const auto unused = std::find_if(entries_.begin(), entries_.end(), Unused);
    if (unused != entries_.end()) entries_.erase(unused);
  }
  void RemoveUnused() { std::erase_if(entries_, Unused); }

  void Release(std::string_view uniqId) {
    std::erase_if(entries_, [&](const Capsule& capsule) { return capsule.uniqId == uniqId; });
  }
  void ReleaseAll() { entries_.clear(); }

 private:
  struct Capsule {
    std::string uniqId;
    int users;
    T content;
  };

  static bool Unused(const Capsule& capsule) { return capsule.users <= 0; }

  template <class Entries>
  static auto Entry(Entries& entries, std::string_view uniqId) {
    return std::find_if(entries.begin(), entries.end(),
                        [&](const Capsule& capsule) { return capsule.uniqId == uniqId; });
  }

  std::size_t cacheSize_;
  std::vector<Capsule> entries_;  // few enough for a linear search
};

}  // namespace tiles
