#include "tiles/boundary.h"

#include <cmath>
#include <glm/trigonometric.hpp>
#include <random>
#include <utility>

namespace tiles {

using engine::GeoPoint;

Boundary::Boundary(std::vector<GeoPoint> outline) : outline_(std::move(outline)) {
  if (outline_.size() < 3) return;
  box_ = {outline_.front(), outline_.front()};
  for (const GeoPoint& corner : outline_) box_->Include(corner);
}

// Counts the edges that a line from the place to the east crosses: inside, the number is odd.
bool Boundary::Contains(const GeoPoint& place) const {
  if (!box_ || !box_->Contains(place)) return false;
  bool isInside = false;
  GeoPoint last = outline_.back();
  for (const GeoPoint& corner : outline_) {
    // Calculates from south to north, so that an edge and the same edge back are crossed at the same point.
    const auto [a, b] = last.latitude < corner.latitude ? std::pair(last, corner) : std::pair(corner, last);
    last = corner;
    if (place.latitude < a.latitude || place.latitude >= b.latitude) continue;
    const double along = (place.latitude - a.latitude) / (b.latitude - a.latitude);
    if (std::lerp(a.longitude, b.longitude, along) > place.longitude) isInside = !isInside;
  }
  return isInside;
}

bool Boundary::Reaches(const GeoPoint& place) const {
  constexpr double kNear = .1;                    // degrees around the box, for piers and ferries
  constexpr GeoPoint kSouthernmost{20.4, 136.1};  // walks also count on these islets, which have no outline
  // The box of Japan also contains Korea and a part of Russia. This polygon covers them, up to halfway across
  // the sea.
  static const Boundary mainland({{26, 122},
                                  {32.4, 127.3},
                                  {34.1, 128.8},
                                  {34.9, 129.3},
                                  {36.6, 130.9},
                                  {46, 140},
                                  {46, 115},
                                  {26, 115}});
  if (!box_) return false;
  engine::GeoBox area{box_->southWest + GeoPoint{-kNear, -kNear}, box_->northEast + GeoPoint{kNear, kNear}};
  area.Include(kSouthernmost);
  return area.Contains(place) && !mainland.Contains(place);
}

std::optional<GeoPoint> Boundary::Random() const {
  constexpr int kMostTries = 10'000;
  if (!box_) return std::nullopt;
  std::mt19937 random(std::random_device{}());
  const auto between = [&](double from, double to) {
    return std::uniform_real_distribution<double>(from, to)(random);
  };
  const auto [southWest, northEast] = *box_;
  for (int tries = 0; tries < kMostTries; ++tries) {
    // Uses the sine of the latitude, because there is less land between two meridians towards the pole.
    const double height =
        between(std::sin(glm::radians(southWest.latitude)), std::sin(glm::radians(northEast.latitude)));
    const GeoPoint place{glm::degrees(std::asin(height)), between(southWest.longitude, northEast.longitude)};
    if (Contains(place)) return place;
  }
  return std::nullopt;
}

}  // namespace tiles
