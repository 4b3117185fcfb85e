#pragma once

#include <algorithm>

namespace engine {

// A place on earth, in degrees. Doubles: a float would be off by metres.
struct GeoPoint {
  double latitude = 0, longitude = 0;
  constexpr bool operator==(const GeoPoint&) const = default;
};
constexpr GeoPoint operator+(const GeoPoint& a, const GeoPoint& b) {
  return {a.latitude + b.latitude, a.longitude + b.longitude};
}

// The area between two corners.
struct GeoBox {
  GeoPoint southWest, northEast;

  constexpr void Include(const GeoPoint& p) {
    southWest = {std::min(southWest.latitude, p.latitude), std::min(southWest.longitude, p.longitude)};
    northEast = {std::max(northEast.latitude, p.latitude), std::max(northEast.longitude, p.longitude)};
  }
  constexpr bool Contains(const GeoPoint& p) const {
    return southWest.latitude <= p.latitude && p.latitude <= northEast.latitude &&
           southWest.longitude <= p.longitude && p.longitude <= northEast.longitude;
  }
};

}  // namespace engine
