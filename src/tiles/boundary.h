#pragma once

#include <optional>
#include <vector>

#include "engine/geo/geo_point.h"

namespace tiles {

// The area in which the game is played: the land inside an outline, which comes from the master table
// BlockJapanBoundary. One polygon covers all islands: lines lead to each of them and back, and enclose
// nothing.
class Boundary {
 public:
  Boundary() = default;  // an empty area
  explicit Boundary(std::vector<engine::GeoPoint> outline);

  bool Contains(const engine::GeoPoint& place) const;
  // Whether a walk at a place counts: also on a pier, a bridge or a ferry, but not in other countries.
  bool Reaches(const engine::GeoPoint& place) const;
  // The box around the outline; none for fewer than three corners.
  const std::optional<engine::GeoBox>& box() const { return box_; }
  // Returns a random place inside, evenly distributed over the land; none if there is no box.
  std::optional<engine::GeoPoint> Random() const;

 private:
  std::vector<engine::GeoPoint> outline_;
  std::optional<engine::GeoBox> box_;
};

}  // namespace tiles
