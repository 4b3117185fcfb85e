#pragma once

#include <optional>
#include <vector>

#include "server/town/packed_file.h"

namespace town {

// The type of places on the map that bear the name of a lake or a sea.
inline constexpr int kWaterPlace = 7;

// The large lakes with their islands. The outlines of the country run through them as if they were land.
class Lakes {
 public:
  struct Lake {
    int number;
    Text name;
    Vec middle;
    double length;  // from shore to shore, along a side of the map
  };

  explicit Lakes(const std::filesystem::path& file);

  int edition() const { return file_.sum(); }
  std::vector<Lake> In(const Box& box) const;
  bool IsWater(Vec ground) const;
  bool IsWater(int lake, Vec ground) const;
  // Calls visit(from, to) for each piece of the shores of what lies near the box, until it returns true.
  template <class Visit>
  bool AnyShore(const Box& box, Visit visit) const;

  // All that is dry, as far as the box has lakes; else nothing. It leaves out what is smaller than the
  // detail.
  Rings LandAround(const Box& box, double detail) const;

  // What the lakes change of a region, if any lies in it.
  struct Change {
    double water;  // of its area
    Vec middle;    // of its largest part
  };
  std::optional<Change> ChangeOf(int region) const;

  std::span<const PackedFile::Ferry> ferries() const { return ferries_; }

 private:
  using Point = PackedFile::Point;
  // The tables of the file, in its order.
  struct LakeRow {
    uint32_t name, first, rings;  // the shore, then the islands
    Point middle;
    PackedFile::Bounds bounds;
  };
  struct RingRow {
    uint32_t first, count;  // the point behind them is the first one again
    float area;
  };
  struct ChangeRow {
    uint32_t region;
    float water;
    Point middle;
  };

  PackedFile file_;
  std::span<const Point> points_;
  std::span<const uint8_t> sizes_;
  std::span<const LakeRow> lakes_;
  std::span<const RingRow> rings_;
  std::span<const ChangeRow> changes_;
  std::span<const PackedFile::Ferry> ferries_;
  std::span<const char> names_;
};

template <class Visit>
bool Lakes::AnyShore(const Box& box, Visit visit) const {
  for (const LakeRow& lake : lakes_) {
    if (!lake.bounds.ground().Meets(box)) continue;
    for (const RingRow& ring : rings_.subspan(lake.first, lake.rings)) {
      for (uint32_t i = ring.first; i < ring.first + ring.count; ++i) {
        if (visit(points_[i].ground(), points_[i + 1].ground())) return true;
      }
    }
  }
  return false;
}

}  // namespace town
