#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/geo/geo_point.h"
#include "engine/scene/event.h"
#include "masterdata/tables/blocks.h"

namespace state {

// How much of each region is painted, by level: 2 section, 3 municipality, 4 prefecture, 5 country.
class BlockPaints {
 public:
  static constexpr int kSection = 2, kCountry = 5;

  // The percentage of a region, or nothing if the server hasn't sent it.
  using Percent = std::optional<std::int32_t>;

  // Raised for every percentage that arrives.
  engine::Event<int /*level*/, const std::string& /*id*/, std::int32_t> onSet;
  // Raised when the server is painting blocks by itself, so that all percentages must be requested again.
  engine::Event<> onOutdated;

  void SetUnknown(int level, const std::string& id) {
    levels_[level][id] = {};
    insideVersion_ = ++lastVersion_;
  }

  struct Part {  // a region of the next smaller kind, and its painted share
    std::string id;
    float share = 0;
  };
  struct Place {  // a dot for painted blocks on the map of the country, where small regions are invisible
    engine::GeoPoint at;
    std::int32_t painted = 0;  // number of city blocks
  };
  // What is painted inside a region. The server sends this only on request, not after each painted block.
  struct Inside {
    std::int32_t painted = 0;  // number of city blocks
    std::vector<Part> parts;
    std::vector<Place> places;
    int version = 0;  // changes when the content or the player changes
  };

  struct Paint {
    Percent percent;
    bool isBegun = false;  // something is painted, even if less than 1%
    Inside inside;
  };
  // Returns null for a region that was never requested.
  const Paint* Find(int level, const std::string& id) const {
    const auto blocks = levels_.find(level);
    if (blocks == levels_.end()) return nullptr;
    const auto block = blocks->second.find(id);
    return block == blocks->second.end() ? nullptr : &block->second;
  }

  // Sets what is painted inside a region. An answer with fewer painted blocks than before is ignored, because
  // a newer one has overtaken it.
  void SetInside(int level, const std::string& id, Inside inside) {
    Inside& known = levels_[level][id].inside;
    if (inside.painted < known.painted) return;
    known = std::move(inside);
    known.version = insideVersion_ = ++lastVersion_;
  }
  int insideVersion() const { return insideVersion_; }  // version of the last change
  template <class Visit>
  void ForEach(int level, Visit visit) const {  // calls visit(id, paint) for each region of the level
    const auto blocks = levels_.find(level);
    if (blocks == levels_.end()) return;
    for (const auto& [id, paint] : blocks->second) visit(id, paint);
  }
  template <class Visit>
  void ForEachPlace(Visit visit) const {
    ForEach(kCountry, [&](const std::string&, const Paint& paint) {
      for (const Place& place : paint.inside.places) visit(place);
    });
  }

  // Sets the percentage of a region. It never shrinks, because painted blocks stay painted: a smaller value
  // is an old answer. Returns true if a section has just reached the percentage at which its last unpainted
  // blocks are marked.
  bool Set(int level, const std::string& id, std::int32_t percent, bool isBegun = true) {
    constexpr std::int32_t kNearlyAll = masterdata::kLastBlocksFrom, kAll = 100;
    Paint& paint = levels_[level][id];
    const Percent before = paint.percent;
    percent = std::max(percent, before.value_or(0));
    paint.percent = percent;
    paint.isBegun |= isBegun;
    onSet.Raise(level, id, percent);
    return level == kSection && percent >= kNearlyAll && percent < kAll && before.value_or(-1) < kNearlyAll;
  }
  // Returns all known regions of a level, so that they can be requested again.
  std::vector<std::string> Ids(int level) const {
    std::vector<std::string> ids;
    const auto blocks = levels_.find(level);
    if (blocks == levels_.end()) return ids;
    for (const auto& [id, paint] : blocks->second) ids.push_back(id);
    return ids;
  }

 private:
  std::map<int, std::map<std::string, Paint>> levels_;
  static inline int lastVersion_ = 0;
  int insideVersion_ = 0;
};

}  // namespace state
