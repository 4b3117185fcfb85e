#pragma once

#include <optional>
#include <vector>

#include "server/town/packed_file.h"

namespace town {

// The type of the places on the map that show the name of a lake or a sea.
inline constexpr int kWaterPlace = 7;

// The large lakes with their islands. The outlines of the country treat them as land.
class Lakes {
 public:
  struct Lake {
    int number;
    Text name;
    Vec middle;
    double length;  // width or height of the lake on the map, whichever is larger
  };

  explicit Lakes(const std::filesystem::path& file);

  int edition() const { return file_.sum(); }
  std::vector<Lake> In(const Box& box) const;
  bool IsWater(Vec ground) const;
  bool IsWater(int lake, Vec ground) const;
  // Calls visit(from, to) for each piece of the shores near the box, until it returns true.
  template <class Visit>
  bool AnyShore(const Box& box, Visit visit) const;

  // Returns all dry land if the box contains a lake, otherwise nothing. Omits details smaller than `detail`.
  Rings LandAround(const Box& box, double detail) const;

  // What the lakes in a region change in its data.
  struct Change {
    double water;  // area of the lakes
    Vec middle;    // middle of the region's largest part
  };
  std::optional<Change> ChangeOf(int region) const;

  std::span<const PackedFile::Ferry> ferries() const { return ferries_; }

 private:
  using Point = PackedFile::Point;
  // Rows of the file's tables, in the order of the file.
  struct LakeRow {
    uint32_t name, first, rings;  // rings: the shore, then the islands
    Point middle;
    PackedFile::Bounds bounds;
  };
  struct RingRow {
    uint32_t first, count;  // points of the ring; a copy of the first one follows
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
