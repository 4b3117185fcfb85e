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

// How much of the larger blocks is painted, by level: 2 section, 3 municipality, 4 prefecture, 5 country.
class BlockPaints {
 public:
  static constexpr int kSection = 2, kCountry = 5;

  // A block's percentage that the server may not know.
  using Percent = std::optional<std::int32_t>;

  // A percentage that has just come in.
  engine::Event<int /*level*/, const std::string& /*id*/, std::int32_t> onSet;
  // The server goes on painting by itself: all have to be asked for anew.
  engine::Event<> onOutdated;

  void SetUnknown(int level, const std::string& id) {
    levels_[level][id] = {};
    insideVersion_ = ++lastVersion_;
  }

  // What is painted in one of the larger regions. This comes when the server is asked, and not with each
  // paint.
  struct Part {  // one of the next smaller regions
    std::string id;
    float share = 0;
  };
  struct Place {  // in the country, where a shape would hardly show
    engine::GeoPoint at;
    std::int32_t painted = 0;  // city blocks
  };
  struct Inside {
    std::int32_t painted = 0;  // city blocks
    std::vector<Part> parts;
    std::vector<Place> places;
    int version = 0;  // another one for other content, also of another player
  };

  struct Paint {
    Percent percent;
    bool isBegun = false;  // something there is painted, be it less than a percent
    Inside inside;
  };
  // None for a block that nobody has asked about.
  const Paint* Find(int level, const std::string& id) const {
    const auto blocks = levels_.find(level);
    if (blocks == levels_.end()) return nullptr;
    const auto block = blocks->second.find(id);
    return block == blocks->second.end() ? nullptr : &block->second;
  }

  // With fewer blocks than before it is an answer that another one has overtaken.
  void SetInside(int level, const std::string& id, Inside inside) {
    Inside& known = levels_[level][id].inside;
    if (inside.painted < known.painted) return;
    known = std::move(inside);
    known.version = insideVersion_ = ++lastVersion_;
  }
  int insideVersion() const { return insideVersion_; }  // that of the last change
  template <class Visit>
  void ForEach(int level, Visit visit) const {  // takes an id, and what is known of that block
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

  // What is painted stays so: a smaller percentage is an answer that another one has overtaken. True when it
  // has brought a section to where its last unpainted blocks are marked.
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
  // All that are known, to have them read anew.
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
