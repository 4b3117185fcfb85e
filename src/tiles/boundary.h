#pragma once

#include <optional>
#include <vector>

#include "engine/geo/geo_point.h"

namespace tiles {

// Where the game is played: the land inside of an outline, as the master table BlockJapanBoundary lists it.
// One polygon for all islands: lines lead to each of them and back, and so enclose nothing.
class Boundary {
 public:
  Boundary() = default;  // nowhere
  explicit Boundary(std::vector<engine::GeoPoint> outline);

  bool Contains(const engine::GeoPoint& place) const;
  // Whether a walk there counts: also on a pier, a bridge or a ferry, but not on the shores beyond the sea.
  bool Reaches(const engine::GeoPoint& place) const;
  // None for fewer than three corners.
  const std::optional<engine::GeoBox>& box() const { return box_; }
  // Any place in it, each as likely as the other; none where there is no box.
  std::optional<engine::GeoPoint> Random() const;

 private:
  std::vector<engine::GeoPoint> outline_;
  std::optional<engine::GeoBox> box_;
};

}  // namespace tiles
